// Marks: what lies on the squares and floats over the workers that may be chosen, or that a power holds.
//
//   marks::clear({Mark::Movement, Mark::Hand});
//
// Each kind goes as a whole. They are set by PawnAnimationController and by the gods' effects.
#pragma once

#include <initializer_list>

#include "runtime/object.h"

enum class Mark {
  Movement,  // rings on squares, those of placing too
  Arrow,     // over workers that may be chosen
  Hand,      // on targets of a power
  Destroy,
  BiaKill,
  Scylla,
  Nemesis,
  Proteus,
  AeolusArrow,
  SirenArrow,
  // Powers in force
  Adonis,
  Aphrodite,
  Athena,
  CastorPollux,
  Dionysus,
  Eris,
  Eros,
  Graeae,
  Hera,
  Hippolyta,
  Hypnus,
  Limus,
  Pan,
  Persephone,
  Poseidon
};

namespace marks {

void clear(std::initializer_list<Mark>);  // at once
void clearTurn();                         // all that one turn lays; what a god holds for longer stays
// Once it lies on its square: on a tower it is no wider than the roof.
void fit(runtime::Object& mark);
void paint(runtime::Object& mark, int player);  // in the colour that he has chosen
void fade(std::initializer_list<Mark>);  // as their god would have it; without a way of its own a mark goes at once

}  // namespace marks
