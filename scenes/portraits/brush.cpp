/*
 * Turns a few knots into dense outlines and has the painter fill them as polygons. Curves are
 * sampled in brush units; a Brush then maps them to the picture, drops needless points, cuts them
 * at the frame and applies its tint. Outlines are loops that close by themselves, without
 * repeating the first point. Their direction of turning matters: the clipping needs convex edges
 * that run against the clock, and holes only work when they turn against the shape around them.
 */
#include "scenes/portraits/brush.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <utility>

namespace scenes {

using namespace runtime;

// --- Outlines

Knots::Knots(const char* text) {
  // Each pass reads one knot. If either number is missing, `end` is left equal to `at` and the
  // text is refused. A "!" must follow y directly, the comma is optional, and an empty text gives
  // no knots.
  for (const char* at = text; *at != 0;) {
    char* end = nullptr;
    const double x = std::strtod(at, &end), y = end == at ? 0 : std::strtod(at = end, &end);
    if (end == at) throw std::invalid_argument(std::string("not a curve: ") + text);
    push_back({x, y, *end == '!' ? kCorner : Bend::kSmooth});
    at = end + (*end == '!');
    if (*at == ',') ++at;
  }
}

namespace {

float lengthOf(Vec2 v) { return std::hypot(v.x, v.y); }
// A zero vector comes back unchanged instead of dividing by zero; `heading` and `strand` rely on
// this for points that coincide.
Vec2 unit(Vec2 v) {
  const float l = lengthOf(v);
  return l > 0 ? v * (1 / l) : v;
}
Vec2 place(const Knot& k) { return {float(k.x), float(k.y)}; }

// Where the curve heads at the middle one of three points, as on a circle through them.
Vec2 heading(Vec2 before, Vec2 here, Vec2 after) {
  // Each direction is weighted by the length of the other side, so the nearer neighbour counts
  // more: with lengths 1 and 3, the direction of the short side has three times the weight.
  // Coinciding points give no direction, which puts the control point on the knot itself.
  const Vec2 in = here - before, out = after - here;
  const float a = lengthOf(in), b = lengthOf(out);
  if (a <= 0 || b <= 0) return {};
  return unit(in * (b / a) + out * (a / b));
}

// Samples one cubic Bézier piece. It adds `from` and the points between but not `to`, which the
// next piece adds, so joined pieces have no doubled points.
void addPiece(Outline& made, const Knot& before, const Knot& from, const Knot& to, const Knot& after) {
  const Vec2 a = place(from), b = place(to);
  const float reach = lengthOf(b - a) * 0.36f;
  const bool cornerA = from.bend == kCorner, cornerB = to.bend == kCorner;
  made.push_back(a);
  if (cornerA && cornerB) return;
  Vec2 c = a + heading(place(before), a, b) * reach, d = b - heading(a, b, place(after)) * reach;
  // A corner has no heading of its own, so its control point lies 40 percent of the way to the
  // other one. Two corners have already returned above, so the other control point is always a
  // smooth one here.
  if (cornerA) c = a + (d - a) * 0.4f;
  if (cornerB) d = b + (c - b) * 0.4f;
  // A chord of 1 gives a reach of 0.36 and so 8 steps, that is 7 points between the knots.
  const int steps = std::clamp(int(reach * 24), 6, 24);
  for (int i = 1; i < steps; ++i) {
    const float t = float(i) / float(steps), s = 1 - t;
    made.push_back(a * (s * s * s) + c * (3 * s * s * t) + d * (3 * s * t * t) + b * (t * t * t));
  }
}

}  // namespace

Outline closedCurve(const Knots& knots) {
  Outline made;
  const std::size_t n = knots.size();
  // Adding n before subtracting keeps the unsigned index from wrapping below zero at the first
  // knot.
  for (std::size_t i = 0; i < n; ++i)
    addPiece(made, knots[(i + n - 1) % n], knots[i], knots[(i + 1) % n], knots[(i + 2) % n]);
  return made;
}

Outline openCurve(const Knots& knots) {
  Outline made;
  const std::size_t n = knots.size();
  for (std::size_t i = 0; i + 1 < n; ++i) {
    // Copies, because the end knots have no neighbour to take a heading from and count as corners
    // here, whatever the caller wrote. Two knots therefore make a straight line.
    Knot from = knots[i], to = knots[i + 1];
    if (i == 0) from.bend = kCorner;
    if (i + 2 == n) to.bend = kCorner;
    addPiece(made, knots[i > 0 ? i - 1 : 0], from, to, knots[std::min(i + 2, n - 1)]);
  }
  if (n > 0) made.push_back(place(knots[n - 1]));
  return made;
}

Outline oval(double x, double y, double halfWidth, double halfHeight, double degrees) {
  Outline made;
  constexpr int kPoints = 64;
  const float c = std::cos(float(degrees) * kRadians), s = std::sin(float(degrees) * kRadians);
  for (int i = 0; i < kPoints; ++i) {
    const float a = float(i) * 360 / kPoints * kRadians;
    const Vec2 p{std::cos(a) * float(halfWidth), std::sin(a) * float(halfHeight)};
    made.push_back({float(x) + p.x * c - p.y * s, float(y) + p.x * s + p.y * c});
  }
  return made;
}

// Walks the sampled path and sets a point on either side at half the width, then joins the left
// side, a round end, the right side backwards and another round end. It needs at least one knot,
// since the ends of both sides are read.
Outline strand(const Knots& knots, double start, double middle, double end) {
  const Outline path = openCurve(knots);
  Outline left, right;
  float whole = 0, along = 0;
  for (std::size_t i = 1; i < path.size(); ++i) whole += lengthOf(path[i] - path[i - 1]);
  for (std::size_t i = 0; i < path.size(); ++i) {
    if (i > 0) along += lengthOf(path[i] - path[i - 1]);
    const float t = whole > 0 ? along / whole : 0;
    // The sine is 0 at both ends and 1 in the middle, so the width swells smoothly. With start 0.1
    // and middle 0.2, a sixth of the way along gives sin 30 = 0.5 and a width of 0.15.
    const float width = t < 0.5f ? mix(float(start), float(middle), std::sin(t * 180 * kRadians))
                                 : mix(float(end), float(middle), std::sin(t * 180 * kRadians));
    const Vec2 in = i > 0 ? unit(path[i] - path[i - 1]) : Vec2{},
               out = i + 1 < path.size() ? unit(path[i + 1] - path[i]) : Vec2{};
    const Vec2 way = unit(in + out);
    const bool outermost = i == 0 || i + 1 == path.size();
    // Half the length of the summed directions is the cosine of half the turn. At a right angle it
    // is 0.71, which moves the edge out 1.41 times as far; the floor of 0.5 stops sharp spikes at
    // twice the distance.
    const float bend = outermost ? 1 : lengthOf(in + out) / 2;  // at a corner the edge lies further out
    const Vec2 aside = Vec2{-way.y, way.x} * (width / 2 / std::max(bend, 0.5f));
    // In a tight bend the inner side would run back over itself.
    const auto add = [&](Outline& side, Vec2 p) {
      const Vec2 step = side.empty() ? way : p - side.back();
      side.push_back(step.x * way.x + step.y * way.y < 0 ? side.back() : p);
    };
    add(left, path[i] + aside);
    add(right, path[i] - aside);
  }
  auto cap = [](Outline& to, Vec2 from, Vec2 end2) {  // a round end
    const Vec2 centre = (from + end2) * 0.5f, r = from - centre;
    if (lengthOf(r) <= 0) return;
    for (int i = 1; i < 8; ++i) {
      const float a = float(-i) * 180 / 8 * kRadians;
      to.push_back(centre + Vec2{r.x * std::cos(a) - r.y * std::sin(a), r.x * std::sin(a) + r.y * std::cos(a)});
    }
  };
  Outline made = left;
  cap(made, left.back(), right.back());
  made.insert(made.end(), right.rbegin(), right.rend());
  cap(made, right.front(), left.front());
  return made;
}

Outline symmetric(const Knots& rightHalf) {
  Knots all = rightHalf;
  // Runs from the last knot but one down to index 1, leaving out both ends because they lie on the
  // axis. Of four knots, 2 and then 1 are mirrored, and each keeps its bend.
  for (std::size_t i = rightHalf.size() - 1; i-- > 1;) {
    all.push_back(all[i]);
    all.back().x *= -1;
  }
  return closedCurve(all);
}

namespace {

// What of a loop lies left of the line from a to b.
void keepLeft(Outline& loop, Vec2 a, Vec2 b, Outline& work) {
  const Vec2 way = b - a;
  // Twice the signed area of the triangle a, b, p: positive to the left of the line, 0 on it, and
  // points on it are kept.
  const auto side = [&](Vec2 p) { return way.x * (p.y - a.y) - way.y * (p.x - a.x); };
  std::size_t inside = 0;
  for (const Vec2 p : loop) inside += side(p) >= 0;
  if (inside == loop.size()) return;
  work.clear();
  for (std::size_t i = 0; i < loop.size() && inside > 0; ++i) {
    const Vec2 from = loop[i > 0 ? i - 1 : loop.size() - 1], to = loop[i];
    const float sideFrom = side(from), sideTo = side(to);
    // The crossing divides the edge by the two distances: sides 3 and -1 put it 3/4 of the way
    // along. The signs differ here, so the divisor cannot be 0.
    if ((sideFrom >= 0) != (sideTo >= 0)) work.push_back(mix(from, to, sideFrom / (sideFrom - sideTo)));
    if (sideTo >= 0) work.push_back(to);
  }
  loop.swap(work);
}

// Positive for loops that turn against the clock, negative for the others; callers use only the
// sign.
float areaOf(const Outline& o) {
  float sum = 0;
  for (std::size_t i = 0; i < o.size(); ++i) {
    const Vec2 a = o[i], b = o[(i + 1) % o.size()];
    sum += a.x * b.y - a.y * b.x;
  }
  return sum / 2;
}

}  // namespace

// The second outline is a sum of convex fans around one of its points, those turned the other way taken off. The first
// one is cut by each of them; as the painter adds up how often a place lies inside, the pieces add up to what both have
// in common. They are joined by edges that run there and back.
Outline common(const Outline& a, const Outline& b) {
  Outline made, piece, work;
  if (a.size() < 3 || b.size() < 3) return made;
  const float turn = areaOf(b) < 0 ? -1.f : 1.f;
  const Vec2 centre = b[0];
  const auto cross = [](Vec2 from, Vec2 middle, Vec2 to) {
    return (middle.x - from.x) * (to.y - middle.y) - (middle.y - from.y) * (to.x - middle.x);
  };
  std::size_t last = 0;
  for (std::size_t first = 1; first + 1 < b.size(); first = last) {
    last = first + 1;
    const float side = cross(centre, b[first], b[last]);
    if (side == 0) continue;
    // The fan grows while it stays convex and spans less than half a turn seen from `centre`,
    // since only then does cutting by its edges one after another give the right piece. A square
    // needs a single fan, cut by four lines.
    const auto goesOn = [&](Vec2 next) {
      return cross(b[last - 1], b[last], next) * side >= 0 && cross(centre, b[last], next) * side > 0 &&
             cross(centre, b[first], next) * side > 0;
    };
    while (last + 1 < b.size() && goesOn(b[last + 1])) ++last;
    const auto cut = [&](Vec2 from, Vec2 to) {
      // keepLeft keeps the left side, so for a fan that turns clockwise the edges are passed the
      // other way round.
      side > 0 ? keepLeft(piece, from, to, work) : keepLeft(piece, to, from, work);
    };
    piece = a;
    cut(centre, b[first]), cut(b[last], centre);
    for (std::size_t i = first; i < last && piece.size() >= 3; ++i) cut(b[i], b[i + 1]);
    if (piece.size() < 3) continue;
    // A fan that turns against the whole of `b` covers ground to be taken off, so its piece is
    // reversed and counts negatively.
    if (side * turn < 0) std::reverse(piece.begin(), piece.end());
    if (made.empty()) made.push_back(piece[0]);
    const Vec2 joint = made[0];
    made.insert(made.end(), piece.begin(), piece.end());
    made.push_back(piece[0]);
    made.push_back(joint);
  }
  return made;
}

Outline withHole(Outline whole, Outline hole) {
  if (whole.empty() || hole.empty()) return whole;
  // Same signs mean the same direction, in which case the hole would add to the shape instead of
  // cutting it out.
  if (areaOf(whole) * areaOf(hole) > 0) std::reverse(hole.begin(), hole.end());
  const Vec2 joint = whole[0];
  whole.push_back(joint);
  whole.insert(whole.end(), hole.begin(), hole.end());
  whole.push_back(hole[0]);
  whole.push_back(joint);
  return whole;
}

Outline roundedBox(Rect r, float radius) {
  // Limited to half the shorter side, so that opposite corner arcs cannot overlap. The corners
  // then run against the clock from the upper right, as `paint` needs to clip by them.
  radius = std::min({radius, r.width / 2, r.height / 2});
  Outline made;
  const float left = r.x + radius, right = r.x + r.width - radius, low = r.y + radius, high = r.y + r.height - radius;
  const Vec2 centres[4] = {{right, high}, {left, high}, {left, low}, {right, low}};
  const int steps = radius > 0 ? 12 : 0;
  for (int i = 0; i < 4; ++i)
    for (int k = 0; k <= steps; ++k) {
      const float a = (float(i) + float(k) / float(std::max(steps, 1))) * 90 * kRadians;
      made.push_back(centres[i] + Vec2{std::cos(a), std::sin(a)} * radius);
    }
  return made;
}

// --- Brush

Brush::Brush(Painter& painter, Rect frame, Color tint, Vec2 origin, float unit, float cornerRadius)
    : painter_(&painter),
      frame_(roundedBox(frame, cornerRadius)),
      tint_(tint),
      x_{unit, 0},
      y_{0, unit},
      origin_(origin) {}

// The new origin is found with the old axes, and the turn and size apply to those axes too, so
// nested calls add up, and a turn on a flipped brush appears mirrored.
Brush Brush::at(double x, double y, double degrees, double size) const {
  Brush made = *this;
  made.origin_ = onPicture({float(x), float(y)});
  const float c = std::cos(float(degrees) * kRadians) * float(size),
              s = std::sin(float(degrees) * kRadians) * float(size);
  made.x_ = x_ * c + y_ * s;
  made.y_ = y_ * c - x_ * s;
  return made;
}
Brush Brush::flipped() const { return stretched(-1, 1); }
Brush Brush::stretched(double width, double height) const {
  Brush made = *this;
  made.x_ = x_ * float(width);
  made.y_ = y_ * float(height);
  return made;
}
float Brush::unit() const { return lengthOf(y_); }

// Points that hardly bend the outline are left out: small pictures need few.
Outline Brush::placed(const Outline& o) const {
  constexpr float kBend = 0.08f, kFarthest = 12;
  Outline all, made;
  all.reserve(o.size());
  for (const Vec2 p : o) all.push_back(onPicture(p));
  // From each kept point, jumps as far as the points between stay within 0.08 of the straight
  // line, in painter's units, and do not run past its ends. The first and last points are always
  // kept.
  for (std::size_t from = 0, to; from < all.size(); from = to) {
    made.push_back(all[from]);
    const auto reaches = [&](std::size_t end) {  // past all points between
      const Vec2 way = all[end] - all[from];
      const float l = lengthOf(way);
      return l < kFarthest && std::all_of(all.begin() + long(from) + 1, all.begin() + long(end), [&](Vec2 p) {
               const Vec2 in = p - all[from];
               const float along = in.x * way.x + in.y * way.y;
               return along >= 0 && along <= l * l && std::abs(in.x * way.y - in.y * way.x) <= kBend * l;
             });
    };
    for (to = from + 1; to + 1 < all.size() && reaches(to + 1);) ++to;
  }
  return made;
}

void Brush::paint(Outline o, Fill f) const {
  if (o.size() < 3) return;
  auto heights = [&] {
    const auto [low, high] = std::ranges::minmax(o, {}, &Vec2::y);
    return std::pair{low.y, high.y};
  };
  const auto [low, high] = heights();
  Outline work;
  for (std::size_t i = 0; i < frame_.size() && !o.empty(); ++i)
    keepLeft(o, frame_[i], frame_[(i + 1) % frame_.size()], work);
  if (o.size() < 3) return;
  // `top` and `bottom` belong to the uncut shape. If one from 0 to 10 is cut at 5, its new top
  // takes the colour halfway, so the gradient does not shift at the frame.
  if (!(f.top == f.bottom) && high > low) {  // the colours stay where they were
    const auto [newLow, newHigh] = heights();
    f = {mix(f.bottom, f.top, (newHigh - low) / (high - low)), mix(f.bottom, f.top, (newLow - low) / (high - low))};
  }
  painter_->polygon(o, {f.top * tint_, f.bottom * tint_});
}

void Brush::fill(const Outline& o, Fill f) const { paint(placed(o), f); }

void Brush::form(const Outline& o, const Tone& tone, double depth) const {
  Outline whole = placed(o);
  paint(whole, tone.light);
  // In the light lies what the shape has in common with itself, moved towards the light. The rest is shaded: the same
  // outline, and turned round, as a hole, the lit part.
  const float reach = float(depth) * unit();
  Outline moved = whole;
  // The shift has length 1 times `reach` and is made in picture space, so the light keeps its
  // direction however the brush is turned or mirrored.
  for (Vec2& p : moved) p = p + Vec2{-0.8f, 0.6f} * reach;
  const Outline lit = common(whole, moved);
  if (!lit.empty()) paint(withHole(std::move(whole), lit), tone.shade);
}

void Brush::ring(double x, double y, double radius, double width, Color c) const {
  // `radius` is the outer edge and the band grows inwards: radius 1 and width 0.2 fill from 0.8 to
  // 1.
  fill(withHole(oval(x, y, radius, radius), oval(x, y, radius - width, radius - width)), c);
}

void Brush::glow(double x, double y, double radius, Color c) const {
  constexpr int kSteps = 14;
  // The discs shrink towards the middle, which lies under all 14 of the faint layers, while the
  // rim gets only one.
  for (int i = kSteps; i > 0; --i) {
    const double r = radius * i / kSteps;
    disc(x, y, r, c.fade(1.f / kSteps));
  }
}

}  // namespace scenes
