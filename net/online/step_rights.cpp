#include "net/online/step_rights.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "match/catalogue/gods.h"
#include "match/commands/step_line.h"
#include "match/game_manager.h"
#include "match/turn/placement.h"
#include "net/protocol/message.h"

namespace {

using protocol::Sender;

// Whose turn it is, before this command.
int onTurn(const GameManager& gm) {
  if (gm.legal().awaiting(awaits::kGaeaWorker)) return gm.mover();
  if (gm.activeplayer != -1) return gm.controller();
  if (!gm.GodSirenDone) return gm.mover();
  return gm.activeplayerplacingpawn != -1 ? gm.activeplayerplacingpawn : gm.placement().CalculatePlayerToPlacePawn();
}

// --- Do its arguments fit this match?

struct Fits {
  const GameManager& gm;
  int seat;

  static bool player(int p) { return p == 0 || p == 1; }
  bool worker(int p, int w) const { return player(p) && gm.worker(p, w); }
  static bool onBoard(Square s) { return std::abs(s.x) <= 2 && std::abs(s.z) <= 2; }
  bool reaches(int p, int w, Square by) const {
    if (!worker(p, w) || std::abs(by.x) > 4 || std::abs(by.z) > 4) return false;
    const auto wrapped = [](int c) { return (c + 2 + 10) % 5 - 2; };  // Urania walks round the board
    const Square to = gm.worker(p, w)->square() + by;
    return onBoard(to) || (gm.isPlayingGod(God::Urania) && onBoard({wrapped(to.x), wrapped(to.z)}));
  }

  template <class C>
  bool operator()(const C&) const {
    return true;
  }
  bool operator()(const command::AlignNameandColorsELO& c) const { return player(c.player); }
  bool operator()(const command::UpdateTurn& c) const { return player(c.player) && c.actions >= 0; }
  bool operator()(const command::UpdateTimerLeft& c) const {
    return std::isfinite(c.seconds) && c.seconds <= 45 && c.seconds <= std::max(gm.OnlineTimeLeft, gm.TimeLeft) + 5;
  }
  bool operator()(const command::StopServer& c) const { return player(c.player); }
  bool operator()(const command::UpdateGodName& c) const {
    return (c.key == "Player1GodName" || c.key == "Player2GodName") && findGod(&GodNames::handOff, c.god);
  }
  bool operator()(const command::TakeGod& c) const { return player(c.player) && findGod(&GodNames::card, c.god); }
  bool operator()(const command::InitializeChaosDeck& c) const { return c.cards >= 0 && c.cards <= 100; }
  bool operator()(const command::NewTycheDeck& c) const { return c.cards == 8; }
  bool operator()(const command::ShuffleChaosDeck& c) const { return c.slot >= 0 && c.slot < 100 && c.card >= 0; }
  bool operator()(const command::ShuffleTycheDeck& c) const { return c.slot >= 0 && c.slot < 8 && c.card >= -1; }
  bool operator()(const command::Spawn& c) const {
    return c.player == seat && c.worker >= 0 &&
           std::size_t(c.worker) < gm.m_Players[std::size_t(seat)].m_Pawns.size() && onBoard(c.at) &&
           !gm.workerAt(c.at);
  }
  bool operator()(const command::Move& c) const { return reaches(c.player, c.worker, c.by); }
  bool operator()(const command::Build& c) const { return reaches(c.player, c.worker, c.by); }
  bool operator()(const command::PlaceNewPawn& c) const {
    return player(c.player) && onBoard(c.at) && !gm.workerAt(c.at) && c.worker >= -1 && c.worker <= 3;
  }
  bool operator()(const command::LurePawn& c) const { return reaches(c.player, c.worker, c.by); }
  bool operator()(const command::RemoveBlock& c) const { return reaches(c.player, c.worker, c.by); }
  bool operator()(const command::Swap& c) const { return worker(c.player, c.worker) && gm.workerAt(c.at); }
  bool operator()(const command::Whirpool& c) const {
    return reaches(c.player, c.worker, c.by) && gm.GodCharybdisWhirpools[std::size_t(c.player)] > 0;
  }
  bool operator()(const command::Destroy& c) const { return reaches(c.player, c.worker, c.by); }
  bool operator()(const command::EliminateAll& c) const {
    if (!player(c.player) || c.worker.size() > 24 || c.x.size() != c.worker.size() || c.z.size() != c.worker.size())
      return false;
    for (std::size_t i = 0; i < c.worker.size(); ++i) {
      const Square by{c.x[i], c.z[i]};
      if (std::abs(by.x) > 1 || std::abs(by.z) > 1 || !worker(c.player, c.worker[i]) ||
          !gm.workerAt(gm.worker(c.player, c.worker[i])->square() + by))
        return false;
    }
    return true;
  }
  bool operator()(const command::Eliminate& c) const { return worker(c.player, c.worker) && gm.workerAt(c.at); }
  bool operator()(const command::Wind& c) const { return worker(c.player, c.worker); }
  bool operator()(const command::Collision& c) const { return worker(c.player, c.worker) && onBoard(c.at); }
  bool operator()(const command::Corner& c) const { return worker(c.player, c.worker) && onBoard(c.at); }
  bool operator()(const command::Adonis& c) const { return worker(c.player, c.worker); }
  bool operator()(const command::Ferry& c) const {
    return reaches(c.player, c.worker, c.by) && gm.workerAt(gm.worker(c.player, c.worker)->square() + c.by) &&
           onBoard(gm.worker(c.player, c.worker)->square() - c.by);
  }
  bool operator()(const command::Talus& c) const { return worker(c.player, c.worker) && onBoard(c.at); }
  bool operator()(const command::HeroOdysseusSelectCorneredPlayer& c) const {
    return worker(c.player, c.worker) && gm.workerAt(c.at);
  }
  bool operator()(const command::FirstSirenToken& c) const { return std::abs(c.at.x) <= 1 && std::abs(c.at.z) <= 1; }
  bool operator()(const command::ManageImpersonate& c) const { return player(c.player); }
  bool operator()(const command::ChangeTerpsichorePawn& c) const { return gm.worker(gm.activeplayer, c.worker); }
  bool operator()(const command::Scylla& c) const { return c.player == -1 || worker(c.player, c.worker); }
  bool operator()(const command::Proteus& c) const { return c.player == -1 || worker(c.player, c.worker); }
  bool operator()(const command::ChangeToggle& c) const { return c.toggle == "GodAtlasBuildDome"; }
  bool operator()(const command::PlaySound& c) const { return c.event.starts_with("event:/SFX/"); }
  bool operator()(const command::CallAi& c) const {
    if (!player(c.client) || !c.message.starts_with("Human - ")) return false;
    const bool mine = c.client == (c.original ? gm.OriginalLocalPlayerId : gm.LocalPlayerId);
    return mine ? gm.lastAction() == c.action : gm.legal().contains(c.action);
  }
};

// Steps on the board need a player whose turn has begun.
bool needsTurn(const Command& command) {
  return !std::holds_alternative<command::Spawn>(command) && !std::holds_alternative<command::CallAi>(command) &&
         !std::holds_alternative<command::PlacePawnDone>(command) &&
         !std::holds_alternative<command::UndoPressed>(command) &&
         !std::holds_alternative<command::ResetGame>(command) &&
         !std::holds_alternative<command::FirstSirenToken>(command) &&
         !std::holds_alternative<command::PlaceNewPawn>(command) &&
         !std::holds_alternative<command::ChangePlayer>(command);
}

}  // namespace

std::string StepRights::refusal(const GameManager& gm, const Command& command, int seat, int hostSeat) {
  if (gm.m_Players.size() != 2) return "there is no match";
  const Sender sender = protocol::senderOf(command);
  const bool tells = std::holds_alternative<command::CallAi>(command);
  const bool endsTurn = std::holds_alternative<command::ChangePlayer>(command) ||
                        std::holds_alternative<command::PlacePawnDone>(command) ||
                        std::holds_alternative<command::UndoPressed>(command) ||
                        std::holds_alternative<command::ResetGame>(command);
  if (sender == Sender::Nobody) return "nobody does that";
  if (sender == Sender::Host && seat != hostSeat) return "only the host deals";
  if (sender == Sender::First && seat != 0) return "the first player does that";
  if (sender == Sender::Second && seat != 1) return "the second player does that";
  const bool aside = wayOf(command) == Way::Aside;
  if (sender == Sender::OnTurn && !aside) {
    const bool controls = endsTurn && gm.activeplayer != -1 && seat == gm.controller();
    // Its own device has told its engine already, which may be further on.
    const bool own = tells && seat == gm.OriginalLocalPlayerId;
    const int now = onTurn(gm);  // -1: all workers have just been placed
    const bool may = seat == now || seat == teller_ || own || (endsTurn && (controls || now == -1));
    if (!may) return "it isn't his turn";
    if (gm.activeplayer == -1 && needsTurn(command)) return "no turn has begun";
    if (refused_ && seat == teller_ && !tells && !endsTurn) return "its action was refused";
  }
  const bool fits = std::visit(Fits{gm, seat}, static_cast<const AnyCommand&>(command));
  if (tells) teller_ = seat, refused_ = !fits;
  if (endsTurn) teller_ = -1, refused_ = false;
  return fits ? "" : "it doesn't fit the match";
}
