// Cards: the gods as cards, as a match and the player set-up screen look them up.
//
// Names here are card names (`GodNames::card`): "Human" for no power, "Castor and Pollux". A card's place in `GodCards`
// is its id less one, and decks remember cards by that place.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/object.h"

// A card of a deck.
struct GodCard {
  std::string GodName;
  int GodId = 0;  // its place in `Cards::GodCards`, -1 for a blank card
};

class Cards : public runtime::Component {
 public:
  std::vector<runtime::Ref<runtime::Object>> GodCards;  // hidden objects named after their god, tag "Card"
  int size = 0;                                         // the number of cards, and so of names and descriptions
  std::vector<std::string> Names;
  std::vector<std::string> Descriptions;
  // Which ids are laid out at the start. A further pack without bounds is left out.
  int minbase = 1, maxbase = count();
  int minPack1 = 0, maxPack1 = 0;
  int minPack2 = 0, maxPack2 = 0;
  int minPack3 = 0, maxPack3 = 0;
  int minPack4 = 0, maxPack4 = 0;
  int minPack5 = 0, maxPack5 = 0;

  void begin() override;
  void DeploySetofCards(int startindex, int endindex, float y = 0);

  // How many gods have a card. Theirs are the first ids of the god list.
  static int count();
  // Of the card with the id i + 1; empty outside the table.
  static std::string AssignName(int i);
  static std::string AssignDescription(int i);

  // The card name of a god written in any way that a screen may store; empty when it isn't among the cards.
  std::string FindIdByName(std::string_view GodName) const;

  // May the two play against each other? False too when one is no god of the list.
  static bool CheckGodCompatible(std::string_view God1, std::string_view God2);

  static bool CheckIfHero(std::string_view GodName);
  static bool CheckIfVeltharn(std::string_view GodName);
  static bool CheckIfChaosDeck(std::string_view GodName);
};
