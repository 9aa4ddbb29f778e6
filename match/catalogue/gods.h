// Gods: every god of the game, and how it is written in each place.
//
// Code works with the enumeration. Spellings are for the edges only: what is stored, shown, sent or handed to the
// engine. `namesOf(god).card` writes a god, `findGod(&GodNames::card, "Castor and Pollux")` reads one.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// In the order of the god list: no power first, then by name, the random pick last.
enum class God : std::uint8_t {
  Mortal,
  Achilles,
  Adonis,
  Aeolus,
  Aphrodite,
  Apollo,
  Ares,
  Artemis,
  Asteria,
  Atalanta,
  Athena,
  Atlas,
  Bellerophon,
  Bia,
  CastorPollux,
  Chaos,
  Charon,
  Charybdis,
  Chronus,
  Circe,
  Clio,
  Demeter,
  Dionysus,
  Eris,
  Eros,
  EuropaTalus,
  Gaea,
  Graeae,
  Hades,
  Harpies,
  Hecate,
  Hephaestus,
  Hera,
  Heracles,
  Hermes,
  Hestia,
  Hippolyta,
  Hydra,
  Hypnus,
  Iris,
  Jason,
  Limus,
  Maenads,
  Medea,
  Medusa,
  Minotaur,
  Moerae,
  Morpheus,
  Nemesis,
  Nyx,
  Odysseus,
  Pan,
  Pegasus,
  Persephone,
  Polyphemus,
  Poseidon,
  Prometheus,
  Proteus,
  Scylla,
  Selene,
  Siren,
  Tartarus,
  Terpsichore,
  Theseus,
  Triton,
  Tyche,
  Urania,
  Zeus,
  Random,
};
inline constexpr int kGods = static_cast<int>(God::Random) + 1;

// One god's spellings; empty where the god isn't written in that place. The examples are Castor & Pollux.
struct GodNames {
  std::string list;           // "Castor & Pollux": god list, bans, and after "ODYSSEY" the key of a won god
  std::string handOff;        // "CASTOR & POLLUX": what the screens store for the next match
  std::string card;           // "Castor and Pollux": card, players' `GodName`, match log; "Human" for no power
  std::string enginePower;    // "CASTOR_POLLUX": the engine's enumeration; "MAN" for no power
  std::string engineDisplay;  // "Castor_pollux": the engine's texts and filter words
  std::string playedAs;       // the same as a match asks for it: "MAN" for Hecate, none without rules
  std::string statistics;     // "CastorPollux": balanced pairs, built-in sets
  std::string menu;           // "Castor_and_Pollux": opponents of the campaign's menus; "Human" for no power
  std::string campaignNode;   // "07_B_Castor&Pollux": after "OdysseyLevel_"
  std::string achievement;    // "castor_and_pollux": between "achievement_" and "_challenge" or "_odyssey"
};

const GodNames& namesOf(God);

// The god written so in one of the places; upper and lower case count. No god is written as an empty text.
std::optional<God> findGod(std::string GodNames::*place, std::string_view name);
