// What lies on squares: the coin of Talus, Clio's coins, the whirlpools of Charybdis.
#include "match/model/match.h"
#include "presentation/motion.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "presentation/speed.h"
#include "runtime/model.h"
#include "runtime/particles.h"

using namespace animation;

namespace {

// The bounce curve first reaches its end value at 1 / 2.75 of its time. Of 1.5 s that is about
// 0.55 s, when the coin hits the ground; the remaining 0.95 s hold the smaller bounces.
constexpr double kFall = 1.5, kTouchdown = kFall / 2.75;  // of ease::outBounce, which then bounces on

// Its face glows in its owner's colour: the face's children from the third on, one for each player.
runtime::Object& lay(const char* kind, Vec3 point, int player) {
  runtime::Object& token = effectAt(kind, point);
  // Player 0 lights child 2 and player 1 child 3; a face without such a child is left as it is.
  if (runtime::Object* glow = token.child(std::size_t(0))->child(std::size_t(player) + 2))
    glow->get<runtime::ParticleSystem>()->play();
  // The other player's look the same where he has the same god.
  const Match* match = Match::current();
  if (match && match->m_Players.size() == 2 && match->m_Players[0].StaticGodName == match->m_Players[1].StaticGodName) {
    runtime::Object& rim = *token.child(std::size_t(0))->child("Rim");
    rim.get<runtime::MeshRenderer>()->material.color = match->m_Players[std::size_t(player)].PlayerColor;
    rim.setActive(true);
  }
  return token;
}

// The token must already lie where it is to end: that height is read first, then the token is
// shifted and a tween brings it back. A negative height starts below, so -2 makes it rise. The
// call returns at once and the motion runs on.
void comeFrom(runtime::Object& token, float height, runtime::Curve curve) {
  const Vec3 place = token.position();
  token.setPosition(place + Vec3{0, height, 0});
  tween::y(token, place.y, kFall).curve(curve);
}

void shakeView() {
  if (runtime::Camera* camera = App::current().mainCamera()) camera->shake({0.1f, 0.1f, 0.1f}, 0.25);
}

}  // namespace

runtime::Sequence PawnAnimationController::SpawnTalusToken(Vec3 point, int player, std::string name, bool animate) {
  runtime::Object& token = lay("TokenTalusCoinPrefab", point, player);
  token.setName(std::move(name));
  token.setTag("TalusDeployedToken");
  if (!animate) co_return;
  comeFrom(token, 15, ease::outBounce);
  // Sound and shake belong to the first contact, so the wait is split here; both parts together
  // last the whole fall.
  co_await seconds(kTouchdown);
  touchGround();
  shakeView();
  co_await seconds(kFall - kTouchdown);
}

runtime::Sequence PawnAnimationController::MoveTalusToken(Object token, Vec3 start, Vec3 end) {
  const double k = workerSpeed;
  goTo(*token, end, k, ease::inOutBack);
  // The height has its own two tweens, half of k up and half down, while goTo runs for the whole
  // k.
  tween::localY(*token, apex(start, end, 5), 0.5 * k).curve(ease::outQuad);
  co_await seconds(0.5 * k);
  tween::localY(*token, end.y, 0.5 * k).curve(ease::inQuad);
  co_await seconds(0.5 * k);
  effectOn(*token, kDust, {0, 0.1f, 0});
  touchGround();
  shakeView();
}

void PawnAnimationController::SpawnClioToken(Vec3 point, int player, bool animate) {
  runtime::Object& coin = lay("TokenClioCoinPrefab", point, player);
  coin.setName("InspirationToken");
  if (animate) {
    comeFrom(coin, 15, ease::outBounce);
    if (runtime::Object* sparkles = coin.child(std::size_t(0))->child(5))
      sparkles->get<runtime::ParticleSystem>()->play();
  }
}

void PawnAnimationController::ClearClioTokens(Vec3 point) {
  // Height is left out, so a coin at height 3 goes even if the point has height 0. x and z must be
  // exactly equal, so pass the coordinates the coin was laid with.
  for (runtime::Object* coin : App::current().allByTag("InspirationToken"))
    if (const Vec3 place = coin->position(); place.x == point.x && place.z == point.z) coin->destroy();
}

// It may be used while it still rises.
runtime::Sequence PawnAnimationController::SpawnCharybdisToken(Vec3 point, int player, std::string name, bool animate) {
  runtime::Object& pool = lay("TokenCharybdisWhirlpoolPrefab", point, player);
  pool.setName(std::move(name));
  if (runtime::Object* stream = pool.child("ParticleStream")) stream->get<runtime::ParticleSystem>()->play();
  // No wait follows: the sequence is over while the tween still lifts the pool from two units
  // below.
  if (animate) comeFrom(pool, -2, ease::outBack);
  co_return;
}
