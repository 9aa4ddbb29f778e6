// Fits single parts of a screen to its shape, once, when they begin. For screens that need more than anchors: so far
// none does.
#pragma once

#include "runtime/object.h"
#include "runtime/widgets.h"

// Another height on wide and very wide screens.
class CanvasAspectAnchorOffset : public runtime::Component {
 public:
  float m_16by9Offset = 0, m_19by9Offset = 0;
  void begin() override;
};

// Another size, and on very wide screens another height.
class CanvasWidthToHeightScaler : public runtime::Component {
 public:
  float defaultScale = 1, yOffset = 0;
  bool scaleFor4by3 = true, scaleDownFor4by3 = false;
  bool scaleDownFor19by9 = false;
  bool scaleUpFor16by9 = false, scaleUpFor16by9Width = false, scaleUpFor16by9for4by3 = false;
  void begin() override;
};

// Lies 3.5 above the board.
class MovePlaneToBoard : public runtime::Component {
 public:
  void begin() override;
};
