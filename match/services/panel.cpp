#include "match/services/panel.h"

#include <algorithm>
#include <string>
#include <utility>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/particles.h"
#include "runtime/widgets.h"

namespace {

constexpr float kColumn = 800, kFirst = -320, kStep = -121;  // two of them stand above the name on the lowest screen

const runtime::Object* buttonsOf(const GameManager& gm) {
  const runtime::Object* canvas = gm.app().find("Canvas");
  return canvas ? canvas->child("ControlPanel") : nullptr;
}

runtime::Object* objectOf(const GameManager& gm, PowerButton button) {
  const runtime::Object* panel = buttonsOf(gm);
  return panel ? panel->child(rowOf(button).name) : nullptr;
}

// Who taps twice means the button that he has seen there.
void becomesNew(const runtime::Object& button) {
  if (const auto* control = button.get<runtime::Control>()) button.app().input().isNew(*control);
}

std::string withRating(const GameManager& gm, const std::string& name, int rating) {
  return gm.Multiplayer ? name + " (" + std::to_string(rating) + ")" : name;
}

// Who places the worker that a dome has given; null when nobody does.
const Player* gaeaPlacer(const GameManager& gm) {
  const bool waits = gm.GodGaeaCanPlacePawn && gm.isPlayingGod(God::Gaea) && !gm.GaeaPlayerToPlacePawn.empty();
  return waits ? &gm.m_Players[std::size_t(gm.GaeaPlayerToPlacePawn.front())] : nullptr;
}

std::string activeName(const GameManager& gm, int playerid) {
  if (gm.GodDionysusEndImpersonate) {
    const Player& by = gm.m_Players[std::size_t(gm.controller())];
    return withRating(gm, by.PlayerName + " impersonating", by.ELO);
  }
  const Player* player = gaeaPlacer(gm);
  if (!player && playerid != -1) player = &gm.m_Players[std::size_t(playerid)];
  return player ? withRating(gm, player->PlayerName, player->ELO) : "";
}

std::string computerLevel(const GameManager& gm, int playerid) {
  const int p = gm.GodDionysusEndImpersonate ? gm.controller() : playerid;
  if (p == -1 || !gm.m_Players[std::size_t(p)].isCPU) return "";
  constexpr const char* kNames[] = {"CPU", "NOVICE AI", "MODEST AI", "SKILLED AI", "EXPERT AI", "GODLIKE AI"};
  return std::string(" (") + kNames[int(setting::seat(p).cpu())] + ")";
}

}  // namespace

void Panel::show(PowerButton button, bool visible) {
  runtime::Object* object = objectOf(gm, button);
  const bool before = object && object->activeSelf();
  if (object && (!visible || mayShow())) object->setActive(visible);
  RepositionButtons();
  if (object && !before && object->activeSelf()) becomesNew(*object);
}

void Panel::ObjectUIVisible(std::string_view window, bool isVisible) {
  const runtime::Object* canvas = gm.app().find("Canvas");
  runtime::Object* object = canvas ? canvas->child(window) : nullptr;
  if (object && (!isVisible || mayShow())) object->setActive(isVisible);
}

// Buttons are for a human who decides on this device.
bool Panel::mayShow() const {
  if (gm.GameEnd) return false;
  const bool placesForGaea = gm.GodGaeaCanPlacePawn && !gm.GaeaPlayerToPlacePawn.empty() &&
                             gm.GaeaPlayerToPlacePawn.front() == gm.OriginalLocalPlayerId;
  const bool mine = placesForGaea || gm.activeplayer == gm.LocalPlayerId;
  if (gm.Multiplayer && !mine && !gm.Singleplayer) return false;
  const int mover = gm.engineStarted() ? gm.mover() : -1;
  const bool computers = mover >= 0 && gm.m_Players[std::size_t(mover)].isCPU;
  return !(gm.Singleplayer && (!gm.Multiplayer || !mine) && computers);
}

void Panel::RepositionButtons() {
  const bool moverDecides =
      gm.engineStarted() && (gm.GodDionysusEndImpersonate || gm.legal().awaiting(awaits::kGaeaWorker));
  const int player = moverDecides ? gm.mover() : gm.activeplayer;
  const runtime::Vec2 first{player == 0 ? -kColumn : kColumn, kFirst};
  runtime::Vec2 place = first;
  for (const PowerButtonRow& row : powerButtons()) {
    const runtime::Object* button = objectOf(gm, row.button);
    auto* box = button ? button->get<runtime::Box>() : nullptr;
    if (!box) continue;
    if (!button->activeSelf()) {  // its place is remembered until the next turn: Gaea may have been asked in this one
      if (gm.OrvuUndoDone && box->anchored().x != first.x) box->setAnchored(first);
      continue;
    }
    if (row.standsLower && row.standsLower(gm)) place.y += kStep;
    if (box->anchored() != place) {
      box->setAnchored(place);
      becomesNew(*button);
    }
    place.y += kStep;
  }
}

bool Panel::isPlaceOfButton(runtime::Vec2 point) const {
  return std::ranges::any_of(powerButtons(), [&](const PowerButtonRow& row) {
    const runtime::Object* button = objectOf(gm, row.button);
    const auto* box = button ? button->get<runtime::Box>() : nullptr;
    if (!box) return false;
    const auto corners = box->corners();
    const runtime::Vec2 low = corners[0], size = corners[2] - low;
    return runtime::Rect{low.x, low.y, size.x, size.y}.contains(point);
  });
}

void Panel::HideAllButtons() {
  for (const PowerButtonRow& row : powerButtons())
    if (runtime::Object* button = objectOf(gm, row.button)) button->setActive(false);
}

void Panel::setCaption(PowerButton button, const runtime::Words& caption) {
  const runtime::Object* object = objectOf(gm, button);
  if (!object) return;
  const runtime::Object* label = object->child("Text");
  if (!label) label = object->child("Label");  // of a toggle
  auto* words = label ? label->get<runtime::Text>() : nullptr;
  if (!words) return;
  const std::string before = std::exchange(words->text, runtime::say(caption));
  if (before != words->text && object->activeSelf()) becomesNew(*object);
}

void Panel::writeCaptions() {
  for (const PowerButtonRow& row : powerButtons()) setCaption(row.button, row.caption);
}

// The dome's targets differ from a block's.
void Panel::onAtlasChanged() {
  runtime::Toggle* toggle = gm.atlasToggle();
  if (!toggle) return;
  if (PawnManager* worker = gm.activeWorker()) {
    worker->stopSequences();
    StopAllFlames();
    worker->ManageSliders();
  }
  toggle->normalTint = toggle->hoverTint = toggle->on() ? runtime::Color{0.75f, 0.75f, 0.75f, 1} : runtime::Color{};
}

void Panel::turnAtlasToggle(bool on) {
  runtime::Toggle* toggle = gm.atlasToggle();
  if (!toggle || toggle->on() == on) return;
  toggle->setWithoutNotify(on);
  onAtlasChanged();
}

void Panel::StopAllPawnSelected() {
  gm.eachWorker([&](PawnManager& worker) { PawnAnimationController::StopPawnSelected(worker.object()); });
}

void Panel::StopAllFlames() {
  for (const auto& column : gm.m_Grids)
    for (const auto& square : column)
      if (square && square->m_FlameEnchant) square->m_FlameEnchant->clear();
}

std::string Panel::MessageString(int playerid, int additionalpawnid) const {
  const int number = additionalpawnid != -1 ? additionalpawnid + 1 : playerid + 1;
  return "\"" + activeName(gm, playerid) + "\"" + computerLevel(gm, playerid) + " - Player=" + std::to_string(number) +
         ": ";
}

void Panel::UpdateSliderText() {
  const runtime::Object* canvas = gm.app().find("Canvas");
  const runtime::Object* from = canvas ? canvas->child("Slider") : nullptr;
  const runtime::Object* to = canvas ? canvas->child("SliderValue") : nullptr;
  if (!from || !to) return;
  auto* slider = from->get<runtime::Slider>();
  auto* text = to->get<runtime::Text>();
  if (slider && text) text->text = std::to_string(int(slider->value()));
}
