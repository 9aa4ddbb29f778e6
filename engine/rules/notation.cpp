// The text of an action: the only form in which actions leave the engine and come back.
#include <stdexcept>

#include "engine/rules/action.h"
#include "engine/rules/geometry.h"

namespace kelvarion {

namespace {

constexpr std::array TYPE_NAMES = std::to_array<std::string_view>({"Step",
                                                                   "Build",
                                                                   "BuildDome",
                                                                   "PlaceBuilder",
                                                                   "GerasPass",
                                                                   "Pass",
                                                                   "MnemosyneOptions",
                                                                   "MnemosyneToken",
                                                                   "SelectWorker",
                                                                   "KelvarionCompositeAction",
                                                                   "PlaceToken",
                                                                   "Swap",
                                                                   "CheloneOptions",
                                                                   "Push",
                                                                   "SisyphusPush",
                                                                   "DoubleBuild",
                                                                   "RemoveTile",
                                                                   "RemoveWorker",
                                                                   "MoveCaryatids",
                                                                   "MoveTalus",
                                                                   "MoveWind",
                                                                   "NemesisSwap",
                                                                   "PandoraOpen",
                                                                   "SpecialTurn",
                                                                   "TunnelStep",
                                                                   "Resign",
                                                                   "DirectionOptions"});

constexpr std::array<std::string_view, 8> UNDO_TEXTS{"Pass Undo", "Female",        "Male",        "Female, Male",
                                                     "Build",     "Female, Build", "Male, Build", "Undo All"};

std::string_view cheloneText(const Action& action) {
  if (action.value == -3) return "Chelone Extra Turn";
  if (action.value == -2) return "Chelone Pass Build, Extra Turn";
  return action.nextState == States::CHELONE_BUILD_AFTER_PASS ? "Chelone Pass Move" : "Chelone Pass Build";
}

std::string built(std::string_view what, const Action& action) {
  std::string text = std::string(what) + cellName(action.to);
  return action.third < 0 ? text : text + " using " + cellName(action.third);
}

// A step, swap or push with what follows from it.
std::string eventful(const Action& action) {
  const std::string from = cellName(action.from), to = cellName(action.to);
  std::string text = from + (action.base == ActionType::SWAP ? "-" : "->") + to;
  if (action.base == ActionType::PUSH) {
    text += "&" + to + "=>" + cellName(action.third);
  } else if (action.third >= 0) {
    text += action.joiner + cellName(action.third) + "=>" + from;
  }
  int cell = action.to;
  for (int next : {action.carriedTo, action.slidTo}) {
    if (next < 0) continue;
    text += "," + cellName(cell) + "=>" + cellName(next);
    cell = next;
  }
  return text;
}

std::string walked(const ActionList& list, int stepIndex) {
  const WalkStep& step = list.walkStep(stepIndex);
  const std::string_view sign = step.tunnel ? "->>" : "->";
  std::string text = step.previous < 0 ? cellName(step.from) : walked(list, step.previous);
  text.append(sign).append(cellName(step.to));
  const bool carried = step.carriedTo != step.to;
  if (carried) text.append(step.tunnel ? "=>>" : "=>").append(cellName(step.carriedTo));
  if (step.slidTo != step.carriedTo) text.append(step.tunnel && !carried ? "=>>" : "=>").append(cellName(step.slidTo));
  return text;
}

}  // namespace

std::string_view Action::typeName() const {
  const bool jumps = type == ActionType::STEP && GEO.moveDirection[from][to] < 0;
  return jumps ? "CustomStep" : TYPE_NAMES[static_cast<int>(type)];
}

const Action& ActionList::at(int i) const {
  if (i < 0 || i >= size_) throw std::out_of_range("There is no legal action " + std::to_string(i));
  return actions_[i];
}

int ActionList::addWalkStep(const WalkStep& step) {
  if (walkSteps_ == MAX_WALK_STEPS) throw std::length_error("More steps than a list of actions can hold");
  steps_[walkSteps_] = step;
  return walkSteps_++;
}

std::string ActionList::notation(const Action& action) const {
  const std::string from = cellName(action.from), to = cellName(action.to);
  switch (action.type) {
    case ActionType::STEP:
      return from + (action.forced ? "=>" : "->") + to;
    case ActionType::TUNNEL_STEP:
      return from + "->>" + to;
    case ActionType::COMPOSITE:
      return action.walk >= 0 ? walked(*this, action.walk) : eventful(action);
    case ActionType::PUSH:
      return eventful(action);
    case ActionType::SISYPHUS_PUSH:
      return from + "->" + to + "=>" + cellName(action.third);
    case ActionType::SWAP:
    case ActionType::MOVE_TALUS:
    case ActionType::MOVE_CARYATIDS:
      return from + "-" + to;
    case ActionType::BUILD:
      return built("Tile-", action);
    case ActionType::BUILD_DOME:
      return built("Dome-", action);
    case ActionType::DOUBLE_BUILD:
      return "Tilex2-" + to;
    case ActionType::PLACE_BUILDER:
      return to;
    case ActionType::SELECT_WORKER:
      return "Select " + to;
    case ActionType::PLACE_TOKEN:
      if (!action.named) return "Token-" + to;
      return (action.value ? "Token(Orthogonal)-" : "Token(Diagonal)-") + to;
    case ActionType::REMOVE_TILE:
      return "-" + to;
    case ActionType::REMOVE_WORKER:
      return "Kill-" + to;
    case ActionType::NEMESIS_SWAP:
      return "(" + from + "," + cellName(action.value) + ")<->(" + to + "," + cellName(action.third) + ")";
    case ActionType::MOVE_WIND:
    case ActionType::DIRECTION_OPTIONS:
      return std::string(DIRECTION_NAMES[action.value]);
    case ActionType::MNEMOSYNE_OPTIONS:
      return std::string(UNDO_TEXTS[action.value]);
    case ActionType::CHELONE_OPTIONS:
      return std::string(cheloneText(action));
    case ActionType::PASS:
      return "Pass";
    case ActionType::GERAS_PASS:
      return "Pass due to Geras";
    case ActionType::MNEMOSYNE_TOKEN:
      return "Leave Token";
    case ActionType::PANDORA_OPEN:
      return "Open box";
    case ActionType::SPECIAL_TURN:
      return "Heroic Build";
    case ActionType::RESIGN:
      return "Resign";
  }
  return {};
}

}  // namespace kelvarion
