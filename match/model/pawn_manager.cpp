#include "match/model/pawn_manager.h"

#include "match/catalogue/seat_color.h"
#include "match/model/match.h"

namespace {

using runtime::Color;

struct Coat {
  Color player;
  runtime::Material PawnManager::*material;
};
const Coat kCoats[] = {{coat::kWhite, &PawnManager::MatWhite},   {coat::kBlue, &PawnManager::MatBlue},
                       {coat::kPink, &PawnManager::MatPink},     {coat::kTan, &PawnManager::MatTan},
                       {coat::kOrange, &PawnManager::MatOrange}, {coat::kPurple, &PawnManager::MatPurple}};

bool same(Color a, Color b) {
  const Color d = a - b;
  return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f;
}

}  // namespace

void PawnManager::begin() {
  GM = Match::current();
  runtime::Material PawnManager::*material = &PawnManager::MatTan;
  for (const Coat& coat : kCoats)
    if (same(coat.player, m_PlayerColor)) material = coat.material;
  const std::size_t player = object().name().starts_with("Pawn-1");
  const God god = GM && player < GM->m_Players.size() ? GM->m_Players[player].StaticGodName : God::Mortal;
  for (runtime::MeshRenderer* seen : object().allInChildren<runtime::MeshRenderer>()) {
    seen->material = this->*material;
    if (body) seen->mesh = body(player == 1, god == God::Hippolyta || god == God::Selene);
  }
}

void PawnManager::enlist(int playerid, int index) {
  pawnid = index;
  const std::string name = "Pawn-" + std::to_string(playerid) + "-" + std::to_string(index);
  object().setName(name);
  object().setTag(name);
}

bool PawnManager::isSelected() const { return GM && GM->activeWorker() == this; }

void PawnManager::ManageSliders() {
  if (!GM) GM = Match::current();
  if (GM && StableState() && object().active() && enabled()) GM->showTargets(*this);
}
