// NetworkManagerHUDCustomNew: finds an opponent, brings both players to the lobby and into their match, and ends all of
// it in one way.
//
// No screen calls it. They leave their wishes in the settings ("AutoMatch", "Game", "StopServer"), and find its answers
// there. It lives on the object "NetworkManager" beside the connection, from the waiting room to the end of the match,
// and searches on while the player is in the menus.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "net/online/custom_manager.h"
#include "runtime/object.h"

class NetworkManagerHUDCustomNew : public runtime::Component {
 public:
  explicit NetworkManagerHUDCustomNew(CustomManager& manager) : manager_(manager) {}
  void begin() override;
  void frameStep() override;

  // The other device can't be heard: since when, and how much longer it is waited for, in seconds.
  struct Silence {
    double lasts, left;
  };
  std::optional<Silence> silence() const;

  // Which room a player of this strength joins: the first within 199 points; without one the last; none if there is
  // none.
  static std::optional<OnlineRoom> choose(const std::vector<OnlineRoom>&, int strength);
  static int ratingOf(const OnlineRoom&);  // from its name; 1500 where it doesn't tell

 private:
  void settleRating();
  bool stopAsked() const;
  void stop();
  void search();
  bool mayJoin(const OnlineRoom&) const;
  bool mayBeFriends(const OnlineRoom&) const;
  void scan();
  void join(const OnlineRoom&);
  void open(bool privateRoom);
  void tryAgain();
  void watchPlayers(int players);
  void startGame();
  int strength() const;  // who has lost a lot meets weaker opponents

  CustomManager& manager_;
  int ELO = -1;
  bool ListMatches = false, LobbyLoaded = false, GameLoaded = false, ConnectionLost = false;
  double listedAt_ = 0, ConnectionLostStart = 0, ownLineLostAt_ = -1;
};

// "NetworkManager", which the waiting room brings; nothing when it is there.
void createNetworkManager(runtime::App&);
