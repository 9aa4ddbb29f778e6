// The winds of Aeolus and the song of the Siren: a token beside the board that points, arrows to choose from, and what
// blows across.
#include <algorithm>
#include <array>

#include "presentation/animation.h"
#include "presentation/pawn_animation_controller.h"

using namespace animation;

namespace {

// What is drawn for a direction stands that much further round.
constexpr float kWindTurn = 112.5f, kArrowTurn = 202.5f;

runtime::Object& onBoard(std::string_view name) {
  return App::current().createFrom(name, App::current().find("Board"));
}

void turnTo(runtime::Object& thing, std::string_view direction, float further = 0) {
  thing.setLocalAngles({0, PawnAnimationController::CardinalDirectionToAngle(direction) + further, 0});
}

// It rests where its template has put it.
runtime::Sequence dropToken(const char* name, std::string direction, bool animate) {
  runtime::Object& token = onBoard(name);
  turnTo(token, direction);
  if (!animate) co_return;
  const Vec3 place = token.position();
  token.setPosition(place + Vec3{0, 20, 0});
  tween::y(token, place.y, 2).curve(ease::outBounce);
  co_await seconds(0.75);
  onBoard("WindTokenLandingParticleSystem").setPosition(place);
  co_await nextFrame();
}

runtime::Sequence blow(const char* name, std::string direction) {
  turnTo(onBoard(name), direction, kWindTurn);
  co_await nextFrame();
}

void showArrow(const char* name, Vec3 point, const std::string& direction) {
  runtime::Object& arrow = onBoard(name);
  arrow.setPosition(point);
  turnTo(arrow, direction, kArrowTurn);
}

}  // namespace

float PawnAnimationController::CardinalDirectionToAngle(std::string_view direction) {
  constexpr std::array<std::string_view, 8> kRound{"N", "NE", "E", "SE", "S", "SW", "W", "NW"};
  const auto found = std::ranges::find(kRound, direction);
  return -112.5f + 45 * float(found == kRound.end() ? 0 : found - kRound.begin());
}

runtime::Sequence PawnAnimationController::SpawnAeolusToken(std::string direction, bool animate) {
  return dropToken("WindToken", std::move(direction), animate);
}
runtime::Sequence PawnAnimationController::SpawnSirenToken(std::string direction, bool animate, bool secondplayer) {
  return dropToken(secondplayer ? "SirenToken2" : "SirenToken", std::move(direction), animate);
}

void PawnAnimationController::ClearAeolusToken(bool showparticle) {
  runtime::Object* token = App::current().findByTag("WindToken");
  if (!token) return;
  if (showparticle) onBoard("WindTokenClearParticleSystem").setPosition(token->position());
  token->destroy();
}

runtime::Sequence PawnAnimationController::PlayAeolusWindAnimation(std::string direction) {
  return blow("AeolusWindParticleEffect", std::move(direction));
}
runtime::Sequence PawnAnimationController::PlaySirenWindAnimation(std::string direction) {
  return blow("SirenWindParticleEffect", std::move(direction));
}
void PawnAnimationController::StopAeolusWindAnimation() { letFadeByTag("AeolusWindEffect"); }
void PawnAnimationController::StopSirenWindAnimation() { letFadeByTag("SirenWindEffect"); }

void PawnAnimationController::SpawnAeolusMovementIndicator(Vec3 point, std::string direction) {
  showArrow("AeolusMovementIndicatorPrefab", point, direction);
}
void PawnAnimationController::SpawnSirenMovementIndicator(Vec3 point, std::string direction) {
  showArrow("SirenMovementIndicatorPrefab", point, direction);
}
