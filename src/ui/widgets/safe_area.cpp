#include "ui/widgets/safe_area.h"

#include "engine/canvas/canvas.h"
#include "engine/render/screen.h"

namespace ui {

namespace {

void Grow(engine::Object& object, float pixels) {
  engine::Rect& rect = engine::RectOf(object);
  rect.SetSizeDelta(rect.sizeDelta() + glm::vec2(0, pixels / rect.canvas()->scaleFactor()));
}

}  // namespace

engine::Area GetSafeArea() { return safeArea ? safeArea() : engine::Area{{0, 0}, engine::Screen::size()}; }

void SafeAreaBounds::OnStart() {
  const glm::vec2 screen = engine::Screen::size();
  const engine::Area safe = GetSafeArea();
  engine::RectOf(object()).SetAnchors(safe.min / screen, safe.max / screen);
}
void SafeAreaHeader::OnStart() { Grow(object(), engine::Screen::size().y - GetSafeArea().max.y); }
void SafeAreaFooter::OnStart() { Grow(object(), GetSafeArea().min.y); }

}  // namespace ui
