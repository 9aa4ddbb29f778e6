// KelvarionGame: what the game says about itself. The match reads these texts too: blanks and spelling count.
#include <algorithm>

#include "engine/foundation/domain.h"
#include "engine/rules/kelvarion_game.h"

using namespace kelvarion;
using enum Powers;

namespace {

void append(std::string& list, std::string_view text) {
  if (text.empty()) return;
  if (!list.empty()) list += ",";
  list += text;
}

std::string_view tokenStyle(Powers owner, int style) {
  constexpr std::array<std::string_view, 3> MNEMOSYNE_STYLES{"COIN_FEMALE", "COIN", "COIN_SQUARE"};
  switch (owner) {
    case KHIONE:
      return style == 0 ? "COIN_DIAG" : "COIN_ORTHO";
    case MNEMOSYNE:
      return MNEMOSYNE_STYLES.at(style);
    case CLIO:
      return "ALL_BLOCKS";
    case CARYATIDS:
    case CARYATIDS2:
      return "TOP_BLOCK";
    case EUROPA_TALUS:
      return "CUBE";
    default:
      return "COIN";
  }
}

// What an action lets the player do, for Siren's prompt; none if it can't be put that way.
std::optional<std::string_view> purpose(const ActionList& actions, const Action& action) {
  switch (action.type) {
    case ActionType::STEP:
    case ActionType::COMPOSITE:
    case ActionType::TUNNEL_STEP:
      return actions.notation(action).find("->") != std::string::npos ? "select a Worker" : "force a Worker";
    case ActionType::BUILD:
    case ActionType::BUILD_DOME:
    case ActionType::DOUBLE_BUILD:
      return "build a block or dome";
    case ActionType::PLACE_BUILDER:
      return "add a Worker";
    case ActionType::SELECT_WORKER:
      return "choose a Worker";
    case ActionType::REMOVE_TILE:
      return "remove a block";
    case ActionType::REMOVE_WORKER:
      return "remove a Worker";
    case ActionType::RESIGN:
      return "resign";
    case ActionType::PASS:
      return "pass";
    default:
      return std::nullopt;
  }
}

// "select a Worker, build a block or dome or pass"; empty if some action can't be put that way.
std::string allPurposes(const ActionList& actions) {
  std::vector<std::string_view> items;
  bool canPass = false;
  for (const Action& action : actions) {
    const auto item = purpose(actions, action);
    if (!item) return {};
    if (action.type == ActionType::PASS) {
      canPass = true;
    } else if (std::find(items.begin(), items.end(), *item) == items.end()) {
      items.push_back(*item);
    }
  }
  if (canPass) items.push_back("pass");
  std::string text;
  for (size_t i = 0; i < items.size(); ++i) {
    if (i > 0) text += i + 1 == items.size() ? " or " : ", ";
    text += items[i];
  }
  return text;
}

}  // namespace

std::string KelvarionGame::getPlayerName(int player) const {
  return std::string(PLAYER_NAMES.at(player)) + " (" + std::string(power(powers[player]).displayName) + ")";
}

std::string KelvarionGame::stateDescription() {
  if (isTerminal()) {
    return winner > 0 ? getPlayerName(winner) + " won" : std::string(orvu::Game::STATE_DESCRIPTIONS.at(-winner));
  }
  return prompt();
}

// What the mover is to do: by the phase, unless his power knows better. (After the name come two blanks, one of them
// the phase's own; a text in place of the phase's has one.)
std::string KelvarionGame::prompt() {
  const std::string owner = getOwnerName(), usual = owner + " " + std::string(phase(state).prompt);
  const auto& workers = pieces[mover];
  const bool placing = state == States::ADD_BUILDER, preparing = state == States::SETUP;
  switch (powers[mover]) {
    case DAEDALUS:
      return preparing ? owner + " to place labryinth marker" : usual;
    case ARIADNE:
      return preparing ? owner + " to place thread marker" : usual;
    case CARYATIDS:
    case CARYATIDS2:
      return preparing ? owner + " to place Caryatids" : usual;
    case MELPOMENE:
      return preparing ? owner + " to choose a tragic Worker" : usual;
    case HIPPOLYTA:
    case SELENE:
      return placing && workers[0] < 0 ? usual + " (Female Worker first)" : usual;
    case PROTEUS_TWO_BLOB: {
      if (!placing) return usual;
      const auto next = std::find(workers.begin(), workers.end(), -1) - workers.begin();
      return usual + (next < 2 ? " (" : " (neighbouring ") + (next % 2 == 0 ? "Female)" : "Male)");
    }
    case SIREN: {
      const std::string purposes = allPurposes(generateActions());
      return purposes.empty() ? usual : owner + " to " + purposes;
    }
    case MORPHEUS: {
      const int coins = counter(mover);
      return placing ? usual : usual + " (" + std::to_string(coins) + (coins == 1 ? " coin left)" : " coins left)");
    }
    default:
      return usual;
  }
}

std::string KelvarionGame::getInitialStateDescription() const {
  std::string text;
  for (int player = 1; player <= numPlayers; ++player) {
    text += (player > 1 ? "-" : "") + std::string(power(powers[player]).displayName);
  }
  return text;
}

std::string KelvarionGame::workerTraits(int man) const {
  const uint32_t flags = man < 0 ? 0 : Flags(board[man]);
  std::string traits;
  if (flags & BF_MAD) append(traits, "Mad");
  if (flags & BF_TRAGIC) append(traits, "Tragic");
  if (flags & BF_FEMALE) append(traits, "Female");
  return traits;
}

std::string KelvarionGame::cellTokens(int cell) const {
  const uint32_t flags = Flags(board[cell]);
  const int owner = TokenOwner(board[cell]), style = static_cast<int>((flags & M_TOKEN_STYLE) >> S_TOKEN_STYLE);
  std::string tokens = flags & BF_ORTHO ? "Maze=Ortho" : flags & BF_DIAG ? "Maze=Diag" : "";
  if (owner != 0) append(tokens, std::to_string(owner) + "=" + std::string(tokenStyle(powers[owner], style)));
  return tokens;
}

std::string KelvarionGame::inspectState(int player) const {
  const uint32_t word = playerStateFlags[player];
  if (word & F_LOST) return "Lost";
  std::string text;
  if (power(powers[player]).flags & F_HERO) text = word & F_HERO ? "Hero Power=Used" : "Hero Power=Unused";
  append(text, inspectStateCustom(player));
  return text;
}

std::string KelvarionGame::inspectStateCustom(int player) const {
  const int n = counter(player);
  switch (powers[player]) {
    case ATHENA:
      return player != mover && (playerStateFlags[0] & M_ATHENA_LOCK) == static_cast<uint32_t>(player)
                 ? "Moved up last turn"
                 : "";
    case GAEA:
      return "Workers Remaining=" + std::to_string(power(GAEA).count - n);
    case GERAS:
      return "Passes Remaining=" + std::to_string(n);
    case CHELONE:
      return "Coins=" + std::to_string(n);
    case MORPHEUS:  // he gets a coin at the end of his turn, for the next one
      return "Coins=" + std::to_string(player == mover ? n : n - 1);
    case SIREN:
      return n == OFF_BOARD ? "" : "Lure=" + std::string(DIRECTION_NAMES.at(n));
    case AEOLUS_OLD:
    case AEOLUS:
    case AEOLUS_TURN:
      return wind() == static_cast<int>(WIND_LULL) ? "" : "Wind Direction=" + std::string(DIRECTION_NAMES.at(wind()));
    case ADONIS: {
      const int other = 3 - player;
      if (numPlayers != 2 || !(playerStateFlags[other] & F_ADONIS)) return "";
      const AdonisOath oath(extendedPlayerState[player]);
      return (oath.heroic ? "Heroic Lure=" : "Lure=") + cellName(pieces[other][oath.manIdx]) + " to " +
             cellName(pieces[player][oath.adonisIdx]);
    }
    default:
      return "";
  }
}
