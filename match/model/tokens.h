// Tokens: coins, whirlpools and the Talus token on the board, and the card decks of two gods.
//
// The lists are in BoardTokens; here are the questions and the removals. Those with "true" take the objects off the
// board too.
#pragma once

#include <string>
#include <string_view>

#include "match/model/turn_state.h"

class Match;

class Tokens {
 public:
  explicit Tokens(Match& match) : gm(match) {}

  bool CheckForWhirpoolToken(Square) const;
  int CheckForWhirpoolTokenOwner(Square) const;         // -1: none lies there
  Square CheckForOtherWhirpoolToken(Square) const;      // its twin
  int DestroyWhirpoolToken(Square, bool RemoveTokens);  // whose it was; give it back to him

  bool CheckForInspirationToken(Square) const;
  void DestroyInspirationToken(Square, bool DestroyToken);

  bool CheckForTalusToken(Square) const;
  Square GetTalusToken(int playerid) const;
  void DestroyTalusToken(std::string_view name);  // out of the list only: its object moves on
  void DestroyTalusToken(Square);

  // A dome on this square, whatever its tower.
  bool ExistBuilding(Square) const;
  void AddDome(Square);

  void InitializeChaosDeck();
  void InitializeTycheDeck();
  // Two devices have the same deck: card by card, in any order.
  void makeRoom(Deck&, int cards) const;
  void lay(const Deck&, int slot, int card) const;
  bool CardDrawn(const std::vector<GodCard>& deck, int cardid) const;
  God currentChaosPower() const;  // of the card on top; the last one stays

  // The engine's text for the pairs as they were chosen: "a1,b2" with "c3,d4". Empty when the swap isn't legal.
  std::string ReorderStringForNemesis(std::string_view GodNemesisFrom, std::string_view GodNemesisTo) const;

 private:
  Match& gm;
};
