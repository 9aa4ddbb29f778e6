// Parts that all screens are made of, so that a screen's source reads like its outline:
//
//   Object& panel = picture(canvas, "Panel", {kCentre, {0, 0}, {900, 800}}, "panel").object();
//   text(panel, "Title", {kTop, {0, -60}, {800, 80}}, Words("PAUSE"), 48, color::kInk, Font::kTitle);
//   button(panel, "btnResume", {kTop, {0, -220}, {420, 100}}, Words("RESUME"), "button.main").pressed.add(…);
#pragma once

#include <string>
#include <vector>

#include "runtime/app.h"
#include "runtime/widgets.h"
#include "scenes/captions.h"
#include "scenes/look.h"

namespace scenes {

// Which point of the parent a part is pinned to.
inline constexpr runtime::Vec2 kTopLeft{0, 1}, kTop{0.5f, 1}, kTopRight{1, 1}, kLeft{0, 0.5f}, kCentre{0.5f, 0.5f},
    kRight{1, 0.5f}, kBottomLeft{0, 0}, kBottom{0.5f, 0}, kBottomRight{1, 0};
struct Place {
  runtime::Vec2 anchor;
  runtime::Vec2 middle;  // of the part, from there
  runtime::Vec2 size;
};

runtime::Object& canvas(runtime::App&, std::string name, int order = 0, float unitsWide = 1920);
runtime::Box& widget(runtime::Object& parent, std::string name, const Place&);  // without a look of its own
runtime::Box& asWidget(runtime::Object&, const Place&);                         // a template's own object becomes one
runtime::Picture& picture(runtime::Object& parent, std::string name, const Place&, std::string_view sprite,
                          runtime::Color tint = {});
runtime::Text& text(runtime::Object& parent, std::string name, const Place&, const Label& label, float size,
                    runtime::Color = color::kInk, runtime::Font = runtime::Font::kText);

// For the gods' texts: their headings are written for a page of finer units.
runtime::Text& page(runtime::Object& parent, std::string name, const Place&, runtime::Color ink, float finer = 0.3f);

// A caption in capitals fills the button as well as it can; an icon takes its place where there is none.
runtime::Button& button(runtime::Object& parent, std::string name, const Place&, const Label& caption,
                        std::string_view sprite = "button.blue");
runtime::Button& iconButton(runtime::Object& parent, std::string name, const Place&, std::string_view icon);
runtime::Toggle& toggle(runtime::Object& parent, std::string name, const Place&, const Label& caption);
runtime::Slider& slider(runtime::Object& parent, std::string name, const Place&);
runtime::DropDown& dropDown(runtime::Object& parent, std::string name, const Place&, std::vector<std::string> options);
runtime::TextField& textField(runtime::Object& parent, std::string name, const Place&, std::string hint);

}  // namespace scenes
