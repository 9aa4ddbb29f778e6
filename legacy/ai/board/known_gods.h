// The gods that the earlier computer player has heard of, in the order in which the developers' test board lists them.
// For others it plays the plain game.
#pragma once

#include <array>

#include "match/catalogue/gods.h"

namespace legacy {

inline constexpr std::array kKnownGods{
    God::Ares,     God::Aphrodite,   God::Artemis,  God::Atlas,       God::Athena,      God::Clio,     God::Demeter,
    God::Dionysus, God::Gaea,        God::Pan,      God::Poseidon,    God::Hades,       God::Apollo,   God::Medusa,
    God::Bia,      God::Persephone,  God::Morpheus, God::Bellerophon, God::Achilles,    God::Aeolus,   God::Hecate,
    God::Heracles, God::Theseus,     God::Hera,     God::Polyphemus,  God::Charybdis,   God::Hermes,   God::Triton,
    God::Chronus,  God::Graeae,      God::Nemesis,  God::Atalanta,    God::Selene,      God::Eros,     God::Limus,
    God::Charon,   God::Hypnus,      God::Medea,    God::Urania,      God::Siren,       God::Hestia,   God::Moerae,
    God::Zeus,     God::Terpsichore, God::Jason,    God::Chaos,       God::Hephaestus,  God::Minotaur, God::Odysseus,
    God::Circe,    God::Harpies,     God::Adonis,   God::Prometheus,  God::EuropaTalus, God::Tartarus, God::Tyche,
    God::Scylla};

}  // namespace legacy
