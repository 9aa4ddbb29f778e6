// What marks the squares and workers that may be chosen.
#include <cmath>
#include <string>

#include "match/model/match.h"
#include "presentation/animation.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/toggle_material.h"
#include "runtime/particles.h"
#include "runtime/widgets.h"

using namespace animation;

namespace {

// The view is slanted: what floats high above a worker seems to stand over the square behind. So it stays close to the
// head. False: nobody stands there, and the mark has to lie on the square.
bool overHead(Vec3& point) {
  constexpr float kHead = 2.4f;  // above the feet, with some room
  bool found = false;
  App::current().each<PawnManager>([&](const PawnManager& worker) {
    const Vec3 feet = worker.object().position();
    if (std::abs(feet.x - point.x) > 0.5f || std::abs(feet.z - point.z) > 0.5f) return;
    // A new worker may still be falling onto his square.
    const Match* match = Match::current();
    point.y = (match ? match->pointOn(worker.square()).y : feet.y) + kHead;
    found = true;
  });
  return found;
}

runtime::Object& mark(std::string_view name, Vec3 point, float scale) {
  runtime::Object& marker = effectAt(name, point);
  marker.setLocalScale(scale);
  marker.setLocalAngles({});
  return marker;
}

void markSquare(const std::string& kind, Vec3 point, int player) {
  if (player != 0 && player != 1) return;
  runtime::Object& ring =
      effectAt("Player" + kind + "Indicator" + (player == 0 ? "Blue" : "Red") + "ParticleSystem", point);
  marks::fit(ring);
  marks::paint(ring, player);
}

// --- The badge that counts the coins of Morpheus

std::string badgeTag(int player) { return "Morpheus" + std::to_string(player + 1) + "Indicator"; }

runtime::Text& countOn(runtime::Object& badge) { return *badge.child(std::size_t(0))->getInChildren<runtime::Text>(); }

runtime::Sequence showCount(Ref<runtime::Object> badge, int value) {
  runtime::Text& count = countOn(*badge);
  const int before = std::stoi(count.text);
  count.text = std::to_string(value);
  if (before != value)
    if (runtime::Object* burst = badge->child(1)->child(before < value ? 0 : 1))
      burst->get<runtime::ParticleSystem>()->play();

  runtime::Object& number = *badge->child(std::size_t(0));
  tween::scale(number, 0.75f, 0.25).curve(ease::inQuad);
  co_await seconds(0.25);
  tween::scale(number, 0.5f, 0.25).curve(ease::outQuad);
  co_await seconds(0.25);
}

}  // namespace

void PawnAnimationController::PlayMovementIndicator(Vec3 point, int player) { markSquare("Move", point, player); }

void PawnAnimationController::PlayPlaceIndicator(Vec3 point, int player) { markSquare("Place", point, player); }

void PawnAnimationController::PlaySelectIndicator(Object pawn) {
  Vec3 head = pawn->position();
  overHead(head);
  mark("ArrowIndicatorParticleSystem", head, 1);
}

void PawnAnimationController::PlayGodHandIndicator(Vec3 point, bool changecolor, bool reducesize, Object parent) {
  const bool worker = reducesize || overHead(point);
  runtime::Object& hand = effectAt(worker ? "GodHandIndicatorParticleSystem" : "GodHandSquareParticleSystem", point);
  if (!worker) marks::fit(hand);
  if (changecolor) hand.get<runtime::ParticleSystem>()->startColor = {};
  if (parent) {
    hand.setParent(parent);
    hand.get<runtime::ParticleSystem>()->clear();  // it begins anew there, as that may be a screen's widget
    hand.get<runtime::ParticleSystem>()->play();
  }
  hand.setLocalScale(reducesize ? 10.f : worker ? 1.5f : 1.f);
  if (reducesize) hand.setLocalPosition(point);
  hand.setLocalAngles({});
}

void PawnAnimationController::PlayDestroyIndicator(Vec3 point) {
  overHead(point);
  mark("DestroyIndicatorParticleSystem", point, 1.5f);
}

void PawnAnimationController::PlayMedeaDestroyIndicator(Vec3 point) {
  marks::fit(mark("MedeaDestroyIndicatorParticleSystem", point, 1));
}

void PawnAnimationController::PlayBiaKillIndicator(Vec3 point, std::string name) {
  runtime::Object& blades = mark("BiaKillParticleSystem", point, 1);
  blades.setName(std::move(name));
  marks::fit(blades);
}

void PawnAnimationController::PlayScyllaIndicator(Vec3 point) {
  marks::fit(mark("ScyllaIndicatorParticleSystem", point, 1));
}

void PawnAnimationController::PlayNemesisIndicator(Vec3 point) {
  marks::fit(mark("NemesisIndicatorParticleSystem", point, 1));
}

void PawnAnimationController::PlayProteusIndicator(Vec3 point, bool active) {
  overHead(point);
  runtime::Object& spiral = mark("ProteusIndicatorParticleSystem", point, 1.5f);
  if (auto* look = spiral.get<ToggleMaterialParticleSystem>()) look->SetActive(active);
}

void PawnAnimationController::SpawnMorpheusIndicator(int value, int player) {
  App& app = App::current();
  runtime::Object& badge = app.createFrom("MorpheusIndicator" + std::to_string(player + 1) + "Prefab",
                                          app.find("Player" + std::to_string(player + 1) + "PanelParent"));
  badge.setLastSibling();
  badge.setLocalScale(0);
  badge.get<runtime::Box>()->setAnchored({player == 0 ? 443.f : -443.f, 151});
  countOn(badge).text = std::to_string(value);
  tween::scale(badge, 1, 1).curve(ease::outBack);
}

runtime::Sequence PawnAnimationController::UpdateMorpheusIndicator(int value, int player) {
  for (Object badge : App::current().allByTag(badgeTag(player)))
    if (badge) co_await showCount(badge, value);
  co_await nextFrame();
}

runtime::Sequence PawnAnimationController::ClearMorpheusIndicator(int player) {
  for (Object badge : App::current().allByTag(badgeTag(player))) {
    if (!badge) continue;
    tween::scale(*badge, 0, 0.5).curve(ease::inBack);
    co_await seconds(0.5);
    if (badge) badge->destroy();  // a rematch clears twice
  }
  co_await nextFrame();
}
