#include "scenes/god_emblems.h"

#include <algorithm>
#include <iterator>

namespace scenes {

namespace {

// --- Things that several gods hold

void shaft(Pen& p, float low = -0.95f, float high = 0.95f) { p.line({{0, low}, {0, high}}, 0.13f); }
void blade(Pen& p, Pen::Vec2 tip, Pen::Vec2 hilt) {
  const Pen::Vec2 along = tip - hilt, side = Pen::Vec2{along.y, -along.x} * 0.08f;
  p.area({tip, hilt + along * 0.85f + side, hilt + side, hilt - side, hilt + along * 0.85f - side});
  p.line({hilt + side * 3, hilt - side * 3}, 0.12f);
  p.line({hilt, hilt - along * 0.22f}, 0.12f);
}
void flame(Pen& p, Pen::Vec2 foot, float size) {
  p.disc(foot + Pen::Vec2{0, 0.42f} * size, 0.42f * size);
  p.area({foot + Pen::Vec2{-0.41f, 0.5f} * size, foot + Pen::Vec2{0.41f, 0.5f} * size,
          foot + Pen::Vec2{0.1f, 1.5f} * size});
  p.shade(0.55f);
  p.disc(foot + Pen::Vec2{0, 0.32f} * size, 0.2f * size);
  p.shade(1);
}
void wing(Pen& p, Pen::Vec2 root, float side, float size) {
  for (int feather = 0; feather < 4; ++feather) {
    const float f = float(feather);
    p.line({root + Pen::Vec2{0.04f * side, -0.12f * f} * size,
            root + Pen::Vec2{(1 - 0.16f * f) * side, 0.55f - 0.3f * f} * size},
           0.17f * size);
  }
}
void eye(Pen& p, float y, float size) {
  p.line({{-0.9f * size, y},
          {-0.4f * size, y + 0.42f * size},
          {0.4f * size, y + 0.42f * size},
          {0.9f * size, y},
          {0.4f * size, y - 0.42f * size},
          {-0.4f * size, y - 0.42f * size}},
         0.13f, true);
  p.disc({0, y}, 0.26f * size);
}
void wave(Pen& p, float y, float width = 0.15f) {
  p.line({{-0.9f, y},
          {-0.65f, y + 0.2f},
          {-0.35f, y + 0.12f},
          {-0.1f, y},
          {0.15f, y + 0.2f},
          {0.45f, y + 0.12f},
          {0.7f, y},
          {0.92f, y + 0.16f}},
         width);
}
void apple(Pen& p) {
  p.both([&](float s) { p.disc({0.26f * s, -0.18f}, 0.52f); });
  p.line({{0, 0.25f}, {0.1f, 0.8f}}, 0.12f);
  p.area({{0.12f, 0.5f}, {0.5f, 0.86f}, {0.72f, 0.6f}});
}
void note(Pen& p, Pen::Vec2 at, float size) {
  p.disc(at, 0.3f * size);
  p.line({at + Pen::Vec2{0.24f, 0} * size, at + Pen::Vec2{0.24f, 1.3f} * size, at + Pen::Vec2{0.75f, 1} * size},
         0.13f * size);
}
void ship(Pen& p) {
  p.area({{-0.9f, -0.3f}, {0.9f, -0.3f}, {0.6f, -0.78f}, {-0.55f, -0.78f}});
  p.line({{0.86f, -0.3f}, {0.95f, 0.1f}}, 0.1f);
  p.line({{0, -0.3f}, {0, 0.95f}}, 0.1f);
  p.area({{0.08f, 0.86f}, {0.7f, 0.6f}, {0.62f, -0.1f}, {0.08f, -0.14f}});
}
void arrow(Pen& p, Pen::Vec2 from, Pen::Vec2 to) {
  const Pen::Vec2 d = (to - from) * 0.2f, side{d.y, -d.x};
  p.line({from, to - d}, 0.09f);
  p.area({to, to - d * 1.4f + side * 0.7f, to - d * 1.4f - side * 0.7f});
}
void hornsAndHead(Pen& p, float head) {
  p.area({{-head, 0.2f}, {head, 0.2f}, {head * 0.45f, -0.9f}, {-head * 0.45f, -0.9f}});
  p.both([&](float s) { p.line({{head * 0.8f * s, 0.12f}, {0.88f * s, 0.22f}, {0.92f * s, 0.85f}}, 0.17f); });
  p.shade(0.45f);
  p.both([&](float s) { p.disc({head * 0.45f * s, -0.08f}, 0.09f); });
  p.both([&](float s) { p.disc({head * 0.2f * s, -0.72f}, 0.06f); });
  p.shade(1);
}

struct Emblem {
  God god;
  void (*draw)(Pen&);
};
const Emblem kEmblems[] = {
    {God::Mortal,
     [](Pen& p) {  // a person
       p.disc({0, 0.42f}, 0.38f);
       p.area({{-0.75f, -0.8f}, {-0.5f, -0.12f}, {0.5f, -0.12f}, {0.75f, -0.8f}});
     }},
    {God::Achilles,
     [](Pen& p) {  // shield and spear
       p.line({{-0.8f, -0.9f}, {0.8f, 0.9f}}, 0.11f);
       p.disc({0, 0}, 0.62f), p.shade(0.6f), p.ring({0, 0}, 0.5f, 0.08f), p.disc({0, 0}, 0.16f), p.shade(1);
     }},
    {God::Adonis,
     [](Pen& p) {  // anemone
       for (int i = 0; i < 6; ++i) p.disc(Pen::arcPoints({}, 0.52f, 0, float(60 * i), 0.52f).back(), 0.34f);
       p.shade(0.45f), p.disc({}, 0.26f), p.shade(1);
     }},
    {God::Aeolus,
     [](Pen& p) {  // gusts
       for (const float y : {0.45f, 0.f, -0.45f}) p.line({{-0.9f, y}, {0.4f - std::abs(y) * 0.6f, y}}, 0.14f);
       p.arc({0.4f, 0.25f}, 0.25f, 180, -60, 0.14f), p.arc({0.13f, 0.7f}, 0.24f, 180, -60, 0.14f);
       p.arc({0.13f, -0.68f}, 0.23f, 0, 240, 0.14f);
     }},
    {God::Aphrodite,
     [](Pen& p) {  // shell
       for (int i = -3; i <= 3; ++i)
         p.line({{0, -0.8f}, Pen::arcPoints({0, -0.8f}, 1.55f, 0, float(18 * i), 1.55f).back()}, 0.24f);
       p.area({{-0.36f, -0.95f}, {0.36f, -0.95f}, {0.2f, -0.6f}, {-0.2f, -0.6f}});
     }},
    {God::Apollo,
     [](Pen& p) {  // sun
       p.disc({}, 0.46f);
       for (int i = 0; i < 12; ++i) {
         const float a = float(30 * i);
         const auto on = [&](float r, float turn) { return Pen::arcPoints({}, r, 0, a + turn, r).back(); };
         p.area({on(0.56f, -9), on(i % 2 ? 0.78f : 0.98f, 0), on(0.56f, 9)});
       }
     }},
    {God::Ares,
     [](Pen& p) {  // helmet with a crest
       p.area({{-0.55f, 0.3f}, {0.55f, 0.3f}, {0.5f, -0.8f}, {-0.5f, -0.8f}}), p.disc({0, 0.25f}, 0.55f);
       p.arc({0, 0.2f}, 0.78f, -70, 70, 0.2f);
       p.shade(0.42f), p.area({{-0.34f, 0.1f}, {0.34f, 0.1f}, {0.1f, -0.1f}, {-0.1f, -0.1f}}),
           p.line({{0, 0}, {0, -0.8f}}, 0.14f), p.shade(1);
     }},
    {God::Artemis,
     [](Pen& p) {  // bow
       p.arc({-0.35f, 0}, 0.95f, 20, 160, 0.13f), p.line({{-0.03f, 0.9f}, {-0.4f, 0}, {-0.03f, -0.9f}}, 0.05f);
       arrow(p, {-0.9f, 0}, {0.95f, 0});
     }},
    {God::Asteria,
     [](Pen& p) {  // falling star
       p.star({0.3f, -0.3f}, 0.68f);
       for (const float y : {0.f, 0.3f, -0.3f})
         p.line({{-0.9f + std::abs(y), 0.8f + y * 0.4f}, {-0.1f, 0.05f + y}}, 0.08f);
     }},
    {God::Atalanta,
     [](Pen& p) {  // winged shoe
       p.area({{-0.8f, -0.35f}, {-0.25f, 0.1f}, {0.35f, -0.3f}, {0.9f, -0.5f}, {0.9f, -0.7f}, {-0.8f, -0.7f}});
       wing(p, {-0.4f, 0.05f}, 1, 0.9f);
     }},
    {God::Athena,
     [](Pen& p) {  // owl
       p.area({{-0.62f, 0.9f},
               {-0.3f, 0.62f},
               {0.3f, 0.62f},
               {0.62f, 0.9f},
               {0.58f, -0.4f},
               {0, -0.95f},
               {-0.58f, -0.4f}});
       p.shade(0.42f), p.both([&](float s) { p.disc({0.27f * s, 0.32f}, 0.23f); }), p.shade(1);
       p.both([&](float s) { p.disc({0.27f * s, 0.32f}, 0.1f); });
       p.shade(0.42f), p.area({{-0.09f, 0.12f}, {0.09f, 0.12f}, {0, -0.12f}}), p.shade(1);
     }},
    {God::Atlas,
     [](Pen& p) {  // the sky on his shoulders
       p.ring({0, 0.36f}, 0.56f, 0.12f), p.line({{-0.5f, 0.36f}, {0.5f, 0.36f}}, 0.08f),
           p.arc({0, 0.36f}, 0.26f, 0, 360, 0.07f);
       p.both([&](float s) { p.line({{0.5f * s, -0.12f}, {0.6f * s, -0.4f}, {0.12f * s, -0.55f}}, 0.15f); });
       p.area({{-0.3f, -0.45f}, {0.3f, -0.45f}, {0.4f, -0.95f}, {-0.4f, -0.95f}});
     }},
    {God::Bellerophon,
     [](Pen& p) {  // lance and wing
       arrow(p, {-0.85f, -0.85f}, {0.9f, 0.9f});
       wing(p, {-0.2f, -0.35f}, -1, 0.75f);
     }},
    {God::Bia,
     [](Pen& p) {  // fist
       for (int f = 0; f < 4; ++f) p.bar({-0.66f + 0.33f * float(f), -0.05f, 0.3f, 0.7f}, 0.13f);
       p.area({{-0.66f, 0.1f}, {0.66f, 0.1f}, {0.45f, -0.9f}, {-0.4f, -0.9f}});
       p.shade(0.6f), p.line({{-0.6f, -0.02f}, {0.2f, -0.1f}}, 0.2f), p.shade(1);
     }},
    {God::CastorPollux,
     [](Pen& p) {
       p.star({-0.38f, 0.28f}, 0.62f), p.star({0.42f, -0.3f}, 0.58f);
     }},
    {God::Chaos, [](Pen& p) { p.arc({}, 0.1f, 0, 560, 0.16f, 0.55f), p.arc({}, 0.1f, 180, 740, 0.16f, 0.9f); }},
    {God::Charon,
     [](Pen& p) {  // ferry
       p.area({{-0.95f, -0.1f}, {0.95f, -0.1f}, {0.55f, -0.6f}, {-0.55f, -0.6f}}),
           p.line({{-0.15f, -0.9f}, {0.45f, 0.9f}}, 0.1f);
       p.disc({-0.25f, 0.5f}, 0.2f), p.area({{-0.5f, -0.1f}, {-0.02f, -0.1f}, {-0.2f, 0.35f}, {-0.34f, 0.35f}});
       wave(p, -0.95f, 0.1f);
     }},
    {God::Charybdis, [](Pen& p) { p.arc({}, 0.1f, 0, 900, 0.16f, 0.88f); }},
    {God::Chronus,
     [](Pen& p) {  // hourglass
       p.both([&](float s) { p.bar({-0.6f, 0.72f * s - 0.1f, 1.2f, 0.2f}, 0.08f); });
       p.area({{-0.46f, 0.62f}, {0.46f, 0.62f}, {0, -0.02f}}), p.area({{-0.46f, -0.62f}, {0.46f, -0.62f}, {0, 0.02f}});
     }},
    {God::Circe,
     [](Pen& p) {  // goblet
       p.area({{-0.6f, 0.45f}, {0.6f, 0.45f}, {0.25f, -0.2f}, {-0.25f, -0.2f}}),
           p.line({{0, -0.2f}, {0, -0.75f}}, 0.14f);
       p.bar({-0.4f, -0.9f, 0.8f, 0.16f}, 0.06f), p.disc({-0.15f, 0.72f}, 0.1f), p.disc({0.2f, 0.85f}, 0.07f);
     }},
    {God::Clio,
     [](Pen& p) {  // scroll
       p.bar({-0.55f, -0.7f, 1.1f, 1.4f}, 0.06f), p.both([&](float s) {
         p.bar({-0.75f, 0.72f * s - 0.12f, 1.5f, 0.24f}, 0.12f);
       });
       p.shade(0.5f);
       for (const float y : {0.3f, 0.f, -0.3f}) p.line({{-0.35f, y}, {0.35f, y}}, 0.08f);
       p.shade(1);
     }},
    {God::Demeter,
     [](Pen& p) {  // ear of corn
       shaft(p, -0.95f, 0.5f), p.disc({0, 0.75f}, 0.17f);
       for (int i = 0; i < 4; ++i) p.both([&](float s) { p.disc({0.22f * s, 0.5f - 0.32f * float(i)}, 0.19f); });
     }},
    {God::Dionysus,
     [](Pen& p) {  // grapes
       for (int row = 0; row < 4; ++row)
         for (int i = 0; i <= 3 - row; ++i)
           p.disc({(float(i) - float(3 - row) / 2) * 0.42f, 0.22f - 0.36f * float(row)}, 0.21f);
       p.line({{0, 0.3f}, {0.08f, 0.9f}}, 0.1f), p.area({{0.05f, 0.55f}, {0.5f, 0.95f}, {0.8f, 0.6f}, {0.45f, 0.45f}});
     }},
    {God::Eris,
     [](Pen& p) {
       apple(p);
       p.shade(0.45f), p.line({{-0.1f, 0.2f}, {0.12f, -0.1f}, {-0.12f, -0.3f}, {0.1f, -0.62f}}, 0.1f), p.shade(1);
     }},
    {God::Eros,
     [](Pen& p) {  // a heart, struck
       p.both([&](float s) { p.disc({0.33f * s, 0.2f}, 0.38f); });
       p.area({{-0.66f, 0.04f}, {0.66f, 0.04f}, {0, -0.8f}}),
           p.area({{-0.33f, 0.3f}, {0.33f, 0.3f}, {0.3f, 0}, {-0.3f, 0}});
       p.shade(0.5f), arrow(p, {-0.95f, -0.6f}, {0.95f, 0.65f}), p.shade(1);
     }},
    {God::EuropaTalus,
     [](Pen& p) {  // the man of bronze
       p.bar({-0.3f, 0.35f, 0.6f, 0.55f}, 0.12f),
           p.area({{-0.65f, 0.25f}, {0.65f, 0.25f}, {0.4f, -0.4f}, {-0.4f, -0.4f}});
       p.both([&](float s) {
         p.bar({0.26f * s - 0.15f, -0.95f, 0.3f, 0.55f}, 0.06f), p.line({{0.68f * s, 0.15f}, {0.82f * s, -0.4f}}, 0.2f);
       });
       p.shade(0.45f), p.line({{-0.18f, 0.62f}, {0.18f, 0.62f}}, 0.1f), p.shade(1);
     }},
    {God::Gaea,
     [](Pen& p) {  // tree
       p.line({{0, -0.9f}, {0, 0}}, 0.2f), p.disc({0, 0.45f}, 0.45f), p.both([&](float s) {
         p.disc({0.42f * s, 0.12f}, 0.38f);
       });
       p.both([&](float s) { p.line({{0, -0.75f}, {0.45f * s, -0.95f}}, 0.1f); });
     }},
    {God::Graeae, [](Pen& p) { eye(p, 0, 1); }},
    {God::Hades,
     [](Pen& p) {  // bident
       shaft(p, -0.95f, 0.1f), p.arc({0, 0.5f}, 0.42f, 90, 270, 0.14f);
       p.both([&](float s) { p.area({{0.3f * s, 0.5f}, {0.42f * s, 0.98f}, {0.54f * s, 0.5f}}); });
     }},
    {God::Harpies,
     [](Pen& p) {
       p.both([&](float s) { wing(p, {0.1f * s, 0.2f}, s, 0.85f); });
       p.both([&](float s) { p.line({{0.05f * s, -0.1f}, {0.14f * s, -0.6f}, {0.34f * s, -0.85f}}, 0.09f); });
       p.disc({0, 0.3f}, 0.2f);
     }},
    {God::Hecate,
     [](Pen& p) {  // torches under the moon
       p.crescent({0.05f, 0.45f}, 0.4f);
       p.both([&](float s) {
         p.line({{0.25f * s, -0.9f}, {0.6f * s, -0.2f}}, 0.14f), flame(p, {0.62f * s, -0.2f}, 0.34f);
       });
     }},
    {God::Hephaestus,
     [](Pen& p) {  // hammer
       p.line({{-0.6f, -0.9f}, {0.25f, 0.3f}}, 0.17f);
       p.area({{-0.32f, 0.52f}, {0.1f, 0.92f}, {0.85f, 0.18f}, {0.42f, -0.22f}});
     }},
    {God::Hera,
     [](Pen& p) {  // crown
       p.area({{-0.7f, -0.5f}, {0.7f, -0.5f}, {0.85f, 0.1f}, {-0.85f, 0.1f}});
       for (const float x : {-0.65f, 0.f, 0.65f})
         p.area({{x - 0.28f, 0.05f}, {x + 0.28f, 0.05f}, {x * 1.15f, 0.7f}}), p.disc({x * 1.15f, 0.75f}, 0.12f);
       p.bar({-0.74f, -0.78f, 1.48f, 0.2f}, 0.06f);
     }},
    {God::Heracles,
     [](Pen& p) {  // club
       p.area({{-0.75f, -0.72f}, {-0.58f, -0.88f}, {0.78f, 0.3f}, {0.3f, 0.8f}}), p.disc({0.52f, 0.54f}, 0.36f);
       p.shade(0.5f), p.disc({0.55f, 0.62f}, 0.08f), p.disc({0.3f, 0.35f}, 0.08f), p.disc({0.68f, 0.36f}, 0.07f),
           p.shade(1);
     }},
    {God::Hermes,
     [](Pen& p) {  // staff with wings and snakes
       shaft(p), p.disc({0, 0.85f}, 0.15f), p.both([&](float s) { wing(p, {0.06f * s, 0.5f}, s, 0.68f); });
       p.both([&](float s) {
         p.line({{0, -0.8f}, {0.3f * s, -0.55f}, {0, -0.3f}, {-0.3f * s, -0.05f}, {0, 0.2f}}, 0.09f);
       });
     }},
    {God::Hestia,
     [](Pen& p) {  // hearth
       flame(p, {0, -0.45f}, 0.9f), p.bar({-0.7f, -0.85f, 1.4f, 0.26f}, 0.08f);
     }},
    {God::Hippolyta,
     [](Pen& p) {  // double axe
       shaft(p);
       p.both([&](float s) {
         p.area({{0.05f * s, 0.55f}, {0.75f * s, 0.9f}, {0.86f * s, 0.35f}, {0.75f * s, -0.2f}, {0.05f * s, 0.15f}});
       });
     }},
    {God::Hydra,
     [](Pen& p) {  // three heads
       for (const float x : {-0.6f, 0.f, 0.6f}) {
         p.line({{x * 0.3f, -0.9f}, {x * 1.2f, -0.2f}, {x, 0.45f}}, 0.2f);
         p.area({{x - 0.2f, 0.4f}, {x + 0.2f, 0.4f}, {x + 0.1f, 0.85f}, {x - 0.1f, 0.85f}});
       }
     }},
    {God::Hypnus,
     [](Pen& p) {  // closed eyes
       p.both([&](float s) { p.arc({0.45f * s, 0.3f}, 0.34f, 100, 260, 0.13f); });
       p.line({{-0.1f, -0.15f}, {0.3f, -0.15f}, {-0.1f, -0.6f}, {0.3f, -0.6f}}, 0.11f);
       p.line({{0.5f, -0.5f}, {0.75f, -0.5f}, {0.5f, -0.8f}, {0.75f, -0.8f}}, 0.08f);
     }},
    {God::Iris,
     [](Pen& p) {  // rainbow
       for (int i = 0; i < 3; ++i)
         p.shade(1 - 0.22f * float(i)), p.arc({0, -0.45f}, 0.92f - 0.24f * float(i), -90, 90, 0.17f);
       p.shade(1), p.both([&](float s) { p.disc({0.68f * s, -0.5f}, 0.24f); });
     }},
    {God::Jason, [](Pen& p) { ship(p); }},
    {God::Limus,
     [](Pen& p) {  // empty bowl
       p.area({{-0.85f, 0.1f}, {0.85f, 0.1f}, {0.4f, -0.6f}, {-0.4f, -0.6f}}),
           p.bar({-0.35f, -0.78f, 0.7f, 0.16f}, 0.05f);
       p.shade(0.5f), p.line({{-0.72f, 0.04f}, {0.72f, 0.04f}}, 0.12f), p.shade(1);
     }},
    {God::Maenads,
     [](Pen& p) {  // staff with a cone, and leaves
       p.line({{-0.5f, -0.95f}, {0.2f, 0.4f}}, 0.13f), p.disc({0.32f, 0.62f}, 0.27f),
           p.area({{0.08f, 0.7f}, {0.56f, 0.52f}, {0.55f, 0.98f}});
       p.area({{-0.2f, -0.2f}, {0.35f, -0.1f}, {0.5f, -0.45f}}),
           p.area({{-0.1f, 0.05f}, {-0.7f, 0.2f}, {-0.65f, -0.2f}});
     }},
    {God::Medea,
     [](Pen& p) {  // flask
       p.disc({0, -0.35f}, 0.55f), p.bar({-0.16f, 0.05f, 0.32f, 0.6f}, 0.04f),
           p.bar({-0.28f, 0.62f, 0.56f, 0.16f}, 0.06f);
       p.shade(0.5f), p.disc({-0.12f, -0.42f}, 0.12f), p.disc({0.18f, -0.25f}, 0.08f), p.shade(1);
     }},
    {God::Medusa,
     [](Pen& p) {  // snakes for hair
       p.disc({0, -0.2f}, 0.48f);
       for (int i = -2; i <= 2; ++i) {
         const float x = 0.27f * float(i);
         p.line({{x, 0.15f}, {x * 1.7f, 0.4f}, {x * 1.2f, 0.62f}, {x * 1.9f, 0.85f}}, 0.12f);
       }
       p.shade(0.42f), p.both([&](float s) { p.area({{0.08f * s, -0.15f}, {0.34f * s, -0.02f}, {0.3f * s, -0.22f}}); });
       p.line({{-0.18f, -0.45f}, {0.18f, -0.45f}}, 0.07f), p.shade(1);
     }},
    {God::Minotaur, [](Pen& p) { hornsAndHead(p, 0.52f); }},
    {God::Moerae,
     [](Pen& p) {  // spindle
       shaft(p), p.area({{0, 0.6f}, {0.42f, 0}, {0, -0.6f}, {-0.42f, 0}});
       p.shade(0.55f);
       for (const float y : {0.2f, 0.f, -0.2f}) p.line({{-0.3f, y - 0.06f}, {0.3f, y + 0.06f}}, 0.06f);
       p.shade(1), p.line({{0.2f, -0.35f}, {0.7f, -0.6f}, {0.9f, -0.3f}}, 0.05f);
     }},
    {God::Morpheus,
     [](Pen& p) {
       p.crescent({0.05f, 0.05f}, 0.8f), p.star({0.42f, 0.35f}, 0.3f), p.star({0.62f, -0.3f}, 0.2f);
     }},
    {God::Nemesis,
     [](Pen& p) {  // scales
       shaft(p, -0.8f, 0.85f), p.line({{-0.75f, 0.5f}, {0.75f, 0.5f}}, 0.11f),
           p.bar({-0.35f, -0.92f, 0.7f, 0.15f}, 0.05f);
       p.both([&](float s) {
         p.line({{0.7f * s, 0.5f}, {0.46f * s, -0.1f}}, 0.05f), p.line({{0.7f * s, 0.5f}, {0.94f * s, -0.1f}}, 0.05f);
         p.area({{0.4f * s, -0.1f}, {1 * s, -0.1f}, {0.84f * s, -0.34f}, {0.56f * s, -0.34f}});
       });
     }},
    {God::Nyx,
     [](Pen& p) {
       p.crescent({0.1f, 0}, 0.85f);
       for (const Pen::Vec2 s : {Pen::Vec2{0.3f, 0.5f}, {0.65f, 0.1f}, {0.35f, -0.4f}}) p.star(s, 0.2f);
     }},
    {God::Odysseus, [](Pen& p) { ship(p), wave(p, -0.98f, 0.09f); }},
    {God::Pan,
     [](Pen& p) {  // pipes
       for (int i = 0; i < 5; ++i)
         p.bar({-0.72f + 0.3f * float(i), -0.75f + 0.22f * float(i), 0.24f, 1.35f - 0.22f * float(i)}, 0.07f);
       p.shade(0.55f), p.line({{-0.75f, 0.28f}, {0.78f, 0.28f}}, 0.13f), p.shade(1);
     }},
    {God::Pegasus,
     [](Pen& p) {  // horse's head and wing
       p.area({{-0.75f, 0.05f}, {-0.2f, 0.6f}, {0.1f, 0.55f}, {0.05f, 0.1f}, {-0.6f, -0.15f}});
       p.area({{-0.15f, 0.9f}, {0, 0.5f}, {-0.25f, 0.5f}}),
           p.area({{0.12f, 0.55f}, {0.35f, -0.9f}, {-0.4f, -0.9f}, {-0.1f, 0.1f}});
       wing(p, {0.25f, -0.1f}, 1, 0.7f), p.shade(0.45f), p.disc({-0.2f, 0.35f}, 0.07f), p.shade(1);
     }},
    {God::Persephone,
     [](Pen& p) {  // pomegranate
       p.disc({0, -0.15f}, 0.66f);
       for (const float x : {-0.2f, 0.f, 0.2f}) p.area({{x - 0.12f, 0.42f}, {x + 0.12f, 0.42f}, {x * 1.6f, 0.85f}});
       p.shade(0.45f);
       for (const Pen::Vec2 seed : {Pen::Vec2{0, 0.05f}, {-0.22f, -0.2f}, {0.22f, -0.2f}, {0, -0.45f}})
         p.disc(seed, 0.1f);
       p.shade(1);
     }},
    {God::Polyphemus,
     [](Pen& p) {
       eye(p, -0.2f, 0.85f), p.line({{-0.75f, 0.42f}, {0, 0.62f}, {0.75f, 0.42f}}, 0.2f);
     }},
    {God::Poseidon,
     [](Pen& p) {  // trident
       shaft(p, -0.95f, 0.6f), p.line({{-0.55f, 0.6f}, {-0.5f, 0.1f}, {0.5f, 0.1f}, {0.55f, 0.6f}}, 0.13f);
       for (const float x : {-0.55f, 0.f, 0.55f}) p.area({{x - 0.15f, 0.55f}, {x + 0.15f, 0.55f}, {x, 0.98f}});
     }},
    {God::Prometheus,
     [](Pen& p) {  // torch
       p.area({{-0.24f, 0}, {0.24f, 0}, {0.09f, -0.95f}, {-0.09f, -0.95f}}),
           p.bar({-0.36f, -0.06f, 0.72f, 0.18f}, 0.06f);
       flame(p, {0, 0.1f}, 0.58f);
     }},
    {God::Proteus,
     [](Pen& p) {  // fish
       p.area({{-0.8f, 0.1f}, {-0.3f, 0.48f}, {0.3f, 0.4f}, {0.6f, 0.1f}, {0.3f, -0.2f}, {-0.3f, -0.28f}});
       p.area({{0.45f, 0.1f}, {0.95f, 0.5f}, {0.95f, -0.3f}}), p.shade(0.45f), p.disc({-0.45f, 0.18f}, 0.08f),
           p.shade(1);
       wave(p, -0.75f, 0.11f);
     }},
    {God::Scylla,
     [](Pen& p) {  // tentacles
       for (const float x : {-0.62f, -0.2f, 0.2f, 0.62f}) {
         const float s = x < 0 ? -1.f : 1.f;
         p.line({{x, -0.95f}, {x * 0.9f, -0.1f}, {x * 1.15f, 0.35f}}, 0.19f),
             p.arc({x * 1.15f + 0.15f * s, 0.35f}, 0.17f, -90 * s, 130 * s, 0.15f);
       }
     }},
    {God::Selene,
     [](Pen& p) {
       p.crescent({0.12f, 0}, 0.9f);
     }},
    {God::Siren,
     [](Pen& p) {
       note(p, {-0.35f, -0.35f}, 0.85f), wave(p, -0.9f, 0.11f), note(p, {0.4f, 0}, 0.5f);
     }},
    {God::Tartarus,
     [](Pen& p) {  // gate
       p.both([&](float s) { p.bar({0.68f * s - 0.12f, -0.9f, 0.24f, 1.4f}, 0.03f); });
       p.arc({0, 0.3f}, 0.68f, -90, 90, 0.2f);
       for (const float x : {-0.3f, 0.f, 0.3f}) p.line({{x, -0.9f}, {x, 0.75f - std::abs(x) * 0.4f}}, 0.08f);
     }},
    {God::Terpsichore,
     [](Pen& p) {  // lyre
       p.both([&](float s) {
         p.line({{0.2f * s, -0.75f}, {0.62f * s, -0.2f}, {0.4f * s, 0.4f}, {0.6f * s, 0.9f}}, 0.14f);
       });
       p.line({{-0.5f, 0.55f}, {0.5f, 0.55f}}, 0.1f),
           p.area({{-0.35f, -0.6f}, {0.35f, -0.6f}, {0.2f, -0.92f}, {-0.2f, -0.92f}});
       for (const float x : {-0.16f, 0.f, 0.16f}) p.line({{x, 0.55f}, {x, -0.6f}}, 0.04f);
     }},
    {God::Theseus,
     [](Pen& p) {  // sword and thread
       blade(p, {0.75f, 0.85f}, {-0.35f, -0.4f}), p.disc({0.42f, -0.48f}, 0.3f);
       p.shade(0.5f), p.arc({0.42f, -0.48f}, 0.17f, 0, 360, 0.06f), p.shade(1),
           p.line({{0.2f, -0.7f}, {-0.3f, -0.92f}, {-0.85f, -0.7f}}, 0.06f);
     }},
    {God::Triton,
     [](Pen& p) {  // conch
       p.area({{-0.9f, -0.35f}, {-0.1f, 0.55f}, {0.6f, 0.45f}, {0.85f, -0.15f}, {0.35f, -0.7f}});
       p.shade(0.5f), p.arc({0.3f, -0.05f}, 0.08f, 0, 600, 0.09f, 0.42f), p.shade(1);
       p.arc({0.45f, 0.55f}, 0.25f, 10, 80, 0.08f), p.arc({0.45f, 0.55f}, 0.42f, 10, 80, 0.08f);
     }},
    {God::Tyche,
     [](Pen& p) {  // wheel of fortune
       p.ring({}, 0.85f, 0.15f), p.disc({}, 0.18f);
       for (int i = 0; i < 4; ++i)
         p.line({Pen::arcPoints({}, 0.8f, 0, float(45 * i), 0.8f).back(),
                 Pen::arcPoints({}, 0.8f, 0, float(45 * i + 180), 0.8f).back()},
                0.09f);
     }},
    {God::Urania,
     [](Pen& p) {  // globe of the stars
       p.ring({}, 0.72f, 0.11f), p.line({{-0.9f, -0.35f}, {0.9f, 0.35f}}, 0.1f), p.star({0, 0}, 0.5f);
     }},
    {God::Zeus,
     [](Pen& p) {  // thunderbolt
       p.area({{0.38f, 0.98f}, {-0.5f, -0.08f}, {0.02f, -0.05f}, {0.16f, 0.3f}}),
           p.area({{0.5f, 0.14f}, {-0.02f, 0.1f}, {-0.12f, -0.2f}, {-0.38f, -0.98f}});
     }},
    {God::Random,
     [](Pen& p) {  // die
       p.bar({-0.72f, -0.72f, 1.44f, 1.44f}, 0.22f), p.shade(0.42f), p.disc({}, 0.14f);
       p.both([&](float s) { p.disc({0.4f * s, 0.4f}, 0.14f), p.disc({0.4f * s, -0.4f}, 0.14f); });
       p.shade(1);
     }},
};
static_assert(std::size(kEmblems) == kGods, "a god has no emblem");

}  // namespace

void drawEmblem(God god, Pen& pen) {
  const auto* emblem = std::ranges::find(kEmblems, god, &Emblem::god);
  if (emblem != std::end(kEmblems)) emblem->draw(pen);
}

}  // namespace scenes
