#include "presentation/aspect.h"

#include <cmath>

#include "runtime/app.h"

void CanvasAspectAnchorOffset::begin() {
  const float aspect = app().aspect();
  auto& box = *object().get<runtime::Box>();
  const float x = box.anchored().x;
  if (aspect > 2.1f) {
    box.setAnchored({x, m_19by9Offset});
  } else if (aspect > 1.77f) {
    box.setAnchored({x, m_16by9Offset});
  } else if (aspect > 1.34f) {
    box.setAnchored({x, aspect * m_16by9Offset / 1.77f});
  }
}

void CanvasWidthToHeightScaler::begin() {
  const float a = app().aspect(), d = defaultScale;
  float s = scaleFor4by3 ? d * (1.75f - 0.5625f * a) : scaleDownFor4by3 ? 0.5625f * a * d : d;
  bool moves = a > 1.78f;
  if (a > 1.78f) {
    if (scaleDownFor19by9)
      s = scaleFor4by3 ? d * (1.2207278f - 0.7219079f * std::log(a)) : d * (1.9066666f - 0.51f * a);
    else if (!scaleUpFor16by9 || scaleUpFor16by9Width)
      s = d * (0.5598f * a + 0.00748f);
  } else if (a > 1.33f && a < 1.78f && scaleUpFor16by9 && !scaleUpFor16by9for4by3) {
    s = d * (2.3333333f - 0.75f * a);
    moves = true;
  }
  if (moves) object().setLocalPosition(object().localPosition() + runtime::Vec3{0, yOffset, 0});
  object().setLocalScale({s, s, 1});
}

void MovePlaneToBoard::begin() {
  const runtime::Object* board = app().find("Board");
  const runtime::Vec3 place = object().position();
  if (board) object().setPosition({place.x, board->position().y + 3.5f, place.z});
}
