#include "runtime/renderer.h"

#include <SDL2/SDL_image.h>

#include "runtime/kept_picture.h"
#include "runtime/particle_look.h"
#include "runtime/running.h"
#include "runtime/scene_view.h"
#include "runtime/text.h"
#include "runtime/widget_tree.h"

namespace runtime {

struct Renderer::Parts {
  int pixelsWide = 1, pixelsHigh = 1;
  Raster raster;
  RasterPainter painter{raster};
  SceneView scene{raster, painter};
  std::vector<Canvas*> canvases;
  int threads = 1;
  std::shared_ptr<PictureKeeper> keeper = std::make_shared<PictureKeeper>();

  void drawWidgets(App&);
  bool isInView(Rect) const;  // of what is drawn next
  void place(const Object&, Vec3 origin, Vec3 x, Vec3 y, float pixels);
  void drawParticles(const ParticleSystem&, float pixels);
  void drawPicture(const Picture&, const Sprite* instead, const Box&, Color tint);
  void drawText(const Text&, const Box&, Color tint);
  void drawEditing(const Text&, const Box&, Color tint);
};

Renderer::Renderer(int width, int height, int threads) : parts_(std::make_unique<Parts>()) {
  parts_->threads = threads;
  resize(width, height);
}
Renderer::~Renderer() = default;
void Renderer::resize(int width, int height) {
  parts_->pixelsWide = std::max(width, 1), parts_->pixelsHigh = std::max(height, 1);  // the next drawing makes room
  if (!parts_->raster.inPassing) parts_->keeper->width = parts_->pixelsWide;
}
void Renderer::rest() { parts_->raster.resize(1, 1); }
void Renderer::setPatience(double seconds) { parts_->keeper->patience = seconds; }
void Renderer::seenInPassing(const Renderer& sharper) {
  parts_->raster.inPassing = true;
  parts_->keeper = sharper.parts_->keeper;
}
void Renderer::setThreads(int threads) { parts_->threads = std::max(threads, 1); }
int Renderer::width() const { return parts_->pixelsWide; }
int Renderer::height() const { return parts_->pixelsHigh; }
int Renderer::stride() const { return parts_->raster.stride(); }
const std::uint32_t* Renderer::pixels() const { return parts_->raster.pixels(); }
Renderer::Rows Renderer::changedRows() const {
  const Raster::Rows rows = parts_->raster.changedRows();
  return {rows.from, rows.to};
}
float Renderer::changedShare() const { return parts_->raster.changedShare(); }
double Renderer::keepingTook() const { return parts_->keeper->took(); }

namespace {
const PerApp<int> latestWidth{0};
const PerApp<bool> latestLacks{false};
}  // namespace

int pixelsWide(App& app) {
  const Running inside(app);
  return latestWidth;
}

bool lacksPictures(App& app) {
  const Running inside(app);
  return latestLacks;
}

Sequence untilDrawn(App& app, double longest) {
  const double latest = app.clock.realTime + longest;
  for (int i = 0; i < 2; ++i) co_await nextFrame();
  co_await until([&app, latest] { return !lacksPictures(app) || app.clock.realTime >= latest; });
}

bool isKept(const Picture& picture) { return picture.kept && picture.kept->pixels; }

void Renderer::draw(App& app) {
  Raster& raster = parts_->raster;
  raster.resize(parts_->pixelsWide, parts_->pixelsHigh);
  {
    const Running inside(app);
    latestWidth = width();
  }
  const Camera* camera = app.mainCamera();
  const Color bottom = camera ? camera->background : Color{0, 0, 0, 1};
  raster.begin(camera && camera->backgroundTop ? *camera->backgroundTop : bottom, bottom);
  parts_->scene.draw(app, camera);
  parts_->keeper->beginFrame(parts_->threads);
  parts_->drawWidgets(app);
  {
    const Running inside(app);
    latestLacks = parts_->keeper->lacks();
  }
  raster.finish(parts_->threads);
}

// --- Widgets

void Renderer::Parts::drawWidgets(App& app) {
  struct Colourful {  // again when all is drawn
    float& gray;
    ~Colourful() { gray = 0; }
  } const after{painter.gray};
  const float pixels = float(raster.width()) / App::kScreenWidth, high = float(raster.height());
  painter.depth = {};
  visitWidgets(app, canvases, [&](Object& object, const Box* box, const WidgetState& state) {
    if (state.opacity <= 0 || state.clip.width <= 0 || state.clip.height <= 0) return;
    Color tint;
    const Sprite* instead = nullptr;  // of the picture's own
    bool placed = false;
    for (const auto& component : object.components()) {
      if (component->destroyed() || !component->enabled()) continue;
      if (const auto* control = component->as<Control>()) {
        const bool usable = control->usable(), held = usable && control->held() && control->hovered();
        instead = !usable ? control->disabledSprite : held ? control->pressedSprite : nullptr;
        tint = instead              ? control->normalTint
               : !usable            ? control->disabledTint
               : held               ? control->pressedTint
               : control->hovered() ? control->hoverTint
                                    : control->normalTint;
      }
    }
    for (const auto& component : object.components()) {
      const auto* graphic = component->as<Graphic>();
      const auto* particles = graphic ? nullptr : component->as<ParticleSystem>();
      if ((!graphic && !particles) || component->destroyed() || !component->enabled()) continue;
      if (!placed) {
        placed = true;
        painter.opacity = state.opacity;
        painter.gray = state.gray;
        const Rect& clip = state.clip;
        painter.clip = {int(std::lround(clip.x * pixels)), int(std::lround(high - (clip.y + clip.height) * pixels)),
                        int(std::lround((clip.x + clip.width) * pixels)), int(std::lround(high - clip.y * pixels)),
                        int(std::lround(state.fade * pixels))};
      }
      if (particles) {
        drawParticles(*particles, pixels);
        continue;
      }
      if (!box || !graphic->visible) continue;
      place(object, object.position() + Vec3{0, state.shift, 0}, object.toWorld({1, 0, 0}) - object.position(),
            object.toWorld({0, 1, 0}) - object.position(), pixels);
      if (const auto* picture = component->as<Picture>())
        drawPicture(*picture, instead, *box, picture->tint * tint);
      else if (const auto* text = component->as<Text>())
        drawText(*text, *box, text->tint * tint);
    }
  });
}

bool Renderer::Parts::isInView(Rect r) const {
  const RasterPainter::Place& place = painter.place();
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Vec2 corner :
       {Vec2{r.x, r.y}, Vec2{r.x + r.width, r.y}, Vec2{r.x, r.y + r.height}, Vec2{r.x + r.width, r.y + r.height}}) {
    const Vec2 p = place(corner);
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  const float reach = 0.1f * std::max(high.x - low.x, high.y - low.y) + 1;  // of shadows and glows
  const Raster::Clip& clip = painter.clip;
  return high.x + reach > float(std::max(clip.left, 0)) &&
         low.x - reach < float(std::min(clip.right, raster.width())) && high.y + reach > float(std::max(clip.top, 0)) &&
         low.y - reach < float(std::min(clip.bottom, raster.height()));
}

// The painter's units, on the screen from `origin` along these ways.
void Renderer::Parts::place(const Object& object, Vec3 origin, Vec3 x, Vec3 y, float pixels) {
  const float scale = depthScale(origin.z);
  const Vec2 at = onScreen(object.app(), origin, scale) * pixels;
  painter.setPlace(
      {Vec2{x.x, -x.y} * (scale * pixels), Vec2{y.x, -y.y} * (scale * pixels), {at.x, float(raster.height()) - at.y}});
}

void Renderer::Parts::drawParticles(const ParticleSystem& system, float pixels) {
  const Object& object = system.object();
  const float unit = ParticleSystem::kCanvasUnits;
  const Vec3 x = object.toWorld({unit, 0, 0}) - object.position(), y = object.toWorld({0, unit, 0}) - object.position();
  for (const ParticleSystem::Particle& p : system.particles()) {
    const ParticleLook look(system, p);
    if (!look.seen()) continue;
    const float aside = std::cos(look.turn), up = std::sin(look.turn);
    place(object, system.placeOf(p), x * aside + y * up, y * aside - x * up, pixels);
    look.draw(painter, {p.velocity.x, p.velocity.y});
  }
}

void Renderer::Parts::drawPicture(const Picture& picture, const Sprite* instead, const Box& box, Color tint) {
  const Rect r = box.localRect();
  const Sprite* sprite = instead ? instead : picture.override ? picture.override : picture.sprite;
  const Bitmap* bitmap = instead ? nullptr : picture.bitmap.get();
  const KeptPixels* kept = nullptr;
  const bool onStage = !instead && picture.stage;
  if (!bitmap && (onStage || (picture.keepPixels && sprite && sprite->draw))) {
    const bool inView = isInView(r);
    const float finer = float(keeper->width) / float(raster.width());
    const RasterPainter::Place& at = painter.place();
    kept =
        keeper->keep(picture, onStage ? nullptr : sprite, r, {at.x * finer, at.y * finer, at.origin * finer}, inView);
    if (!inView || (!kept && onStage)) return;  // a sprite can be drawn as it is
  }
  auto draw = [&] {
    if (bitmap)
      painter.bitmap(r, picture.bitmapRadius, *bitmap, tint);
    else if (kept)
      painter.bitmap(kept->place, 0, kept->bitmap, tint);
    else if (sprite && sprite->draw)
      sprite->draw(painter, r, tint);
    else
      painter.rounded(r, 0, tint);
    painter.cuts.clear();
  };
  if (!picture.cuts.empty()) {
    painter.cuts = picture.cuts;
    return draw();
  }
  const float amount = std::clamp(picture.fillAmount, 0.f, 1.f);
  if (picture.fills == Picture::kWhole || amount >= 1) return draw();
  if (amount <= 0) return;
  switch (picture.fills) {
    case Picture::kUp:
      painter.cuts = {{0, -1, r.y + r.height * amount}};
      return draw();
    case Picture::kRight:
      painter.cuts = {{-1, 0, r.x + r.width * amount}};
      return draw();
    default: {
      // Clockwise from above: the part between two edges, or all but the part that is missing.
      const Vec2 middle = r.centre();
      auto edge = [&](float turn, float side) {
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const Vec3 line{std::cos(angle) * side, -std::sin(angle) * side, 0};
        return line + Vec3{0, 0, -(line.x * middle.x + line.y * middle.y)};
      };
      painter.cutsAway = amount > 0.5f;
      painter.cuts =
          painter.cutsAway ? std::vector{edge(amount, 1), edge(0, -1)} : std::vector{edge(0, 1), edge(amount, -1)};
      draw();
      painter.cutsAway = false;
    }
  }
}

void Renderer::Parts::drawText(const Text& text, const Box& box, Color tint) {
  const Text::Layout& layout = text.layout();
  const Raster::Clip outer = painter.clip;
  if (text.editing.on) drawEditing(text, box, tint);
  const Vec2 moved = text.editing.scroll;
  if (text.shadow.a > 0)
    for (const auto& piece : layout.pieces)
      painter.text(piece.start + moved + Vec2{0.03f, -0.05f} * piece.size, piece.text, piece.font, piece.size,
                   text.shadow);
  for (const auto& piece : layout.pieces)
    painter.text(piece.start + moved, piece.text, piece.font, piece.size,
                 piece.coloured ? piece.color.fade(tint.a) : tint);
  painter.clip = outer;
}

// What is marked, the caret, and the edges of the box.
void Renderer::Parts::drawEditing(const Text& text, const Box& box, Color tint) {
  const Text::Layout& layout = text.layout();
  const Text::Editing& editing = text.editing;
  const float pixels = float(raster.width()) / App::kScreenWidth, high = float(raster.height());
  const Rect edges = boundsOf(box);
  painter.clip.left = std::max(painter.clip.left, int(edges.x * pixels));
  painter.clip.right = std::min(painter.clip.right, int(std::ceil((edges.x + edges.width) * pixels)));
  if (text.wraps) {  // a single line may have tails that hang lower than its box
    painter.clip.top = std::max(painter.clip.top, int(high - (edges.y + edges.height) * pixels));
    painter.clip.bottom = std::min(painter.clip.bottom, int(std::ceil(high - edges.y * pixels)));
  }
  const float thick = layout.size * 0.06f;
  auto bar = [&](Vec2 from, float width, float size) {
    const Vec2 at = from + editing.scroll;
    return Rect{at.x, at.y - 0.24f * size, width, 1.14f * size};
  };
  for (std::size_t i = 0; i < layout.lines.size() && editing.markedFrom < editing.markedTo; ++i) {
    const Text::Layout::Line& line = layout.lines[i];
    const std::size_t end = i + 1 < layout.lines.size() ? layout.lines[i + 1].from - 1 : text.text.size();
    if (line.from >= editing.markedTo || end < editing.markedFrom) continue;
    const Vec2 from = layout.placeOf(std::max(line.from, editing.markedFrom)),
               to = layout.placeOf(std::min(end, editing.markedTo));
    painter.rounded(bar(from, to.x - from.x + thick, line.size), 0, tint.fade(0.25f));
  }
  if (!editing.hasCaret) return;
  const std::size_t caret = std::min(editing.caret, text.text.size());
  painter.rounded(bar(layout.placeOf(caret), thick, layout.lines[layout.lineOf(caret)].size), 0, tint);
}

// --- Pictures

bool savePicture(App& app, const std::filesystem::path& file, int width, int height) {
  const float aspect = app.aspect();
  app.setAspect(float(width) / float(height));
  Renderer renderer(width, height);
  renderer.draw(app);
  app.setAspect(aspect);
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(renderer.pixels()), renderer.width(),
                                         renderer.height(), 32, renderer.stride() * 4, SDL_PIXELFORMAT_ARGB8888);
  const bool saved = surface && IMG_SavePNG(surface, file.c_str()) == 0;
  if (!saved) app.log("picture not saved: " + file.string() + ": " + SDL_GetError());
  SDL_FreeSurface(surface);
  return saved;
}

}  // namespace runtime
