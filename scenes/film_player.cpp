#include "scenes/film_player.h"

#include "app/shell/back_key.h"
#include "runtime/model.h"
#include "scenes/match_scene.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr int kOverAll = 15;  // but the curtain before a match
constexpr float kHead = 130, kFoot = 190;

void addCross(Object& o) {
  static const auto bar = Mesh::bevelledBox({1.5f, 0.12f, 0.26f}, 0.04f);
  for (const float angle : {45.f, -45.f}) {
    Object& part = o.app().create("Bar", &o);
    part.setLocalAngles({0, angle, 0});
    auto& look = part.add<MeshRenderer>();
    look.mesh = bar;
    look.material.color = Color::hex(0xD8352A);
    look.material.emission = Color::hex(0x501008);
  }
}

}  // namespace

void addFilmScenery(App& app) {
  addMatchScene(app);
  app.addTemplate("ForbiddenSpace", addCross);
}

FilmScreen filmPlayer(App& app) {
  Object& root = picture(canvas(app, "CanvasFilms", kOverAll), "Fullscreen Player", {kCentre, {0, 0}, {1920, 1080}}, "",
                         color::kDarkBlue)
                     .object();
  root.get<Box>()->stretch();
  auto& group = root.add<CanvasGroup>();

  Box& room = widget(root, "Room", {kCentre, {0, (kFoot - kHead) / 2}, {-80, -kHead - kFoot}});
  room.anchorLow = {0, 0}, room.anchorHigh = {1, 1};
  Picture& film = picture(room.object(), "Film", {kCentre, {0, 0}, {1280, 720}}, "");
  film.bitmapRadius = 18;

  Text& title = text(root, "Title", {kTop, {0, -66}, {1300, 90}}, "", 60, color::kMarble, Font::kTitle);
  Text& words = text(root, "Words", {kBottom, {0, kFoot / 2}, {1640, kFoot - 30}}, "", 40, color::kMarble);
  words.automaticSize = true;
  words.smallest = 28, words.largest = 40;

  Object& controls = widget(root, "Controls", {kTopLeft, {0, 0}, {0, 0}}).object();
  Button& pause = iconButton(controls, "PauseVideo", {kCentre, {90, -66}, {96, 96}}, "icon.pause");
  Button& speed = button(controls, "Speed", {kCentre, {240, -66}, {170, 90}}, "1×");
  Button& close = iconButton(root, "CloseVideo", {kTopRight, {-90, -66}, {96, 96}}, "icon.close");
  close.object().add<WayBack>();

  auto& player = root.add<FilmPlayer>(FilmPlayer::Parts{.screen = group,
                                                        .picture = film,
                                                        .pauseSign = *pause.object().child("Icon")->get<Picture>(),
                                                        .title = title,
                                                        .words = words,
                                                        .speed = *speed.object().getInChildren<Text>(),
                                                        .controls = controls,
                                                        .addMatch = addFilmScenery});
  pause.pressed.add(&player, [&player] { player.pause(); });
  speed.pressed.add(&player, [&player] { player.changeSpeed(); });
  return {player, close};
}

}  // namespace scenes
