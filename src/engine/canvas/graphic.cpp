#include "engine/canvas/graphic.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"

namespace engine {

Rect& Graphic::rect() const {
  if (rect_ == nullptr) rect_ = &RectOf(object());
  return *rect_;
}

void Graphic::OnCreate() { rect().graphic_ = this; }

void Graphic::OnDestroy() {
  if (Rect* rect = FindRect(object()); rect != nullptr && rect->graphic_ == this) rect->graphic_ = nullptr;
}

void Graphic::OnEnable() { SetAllDirty(); }
void Graphic::OnDisable() { SetLayoutDirty(); }
void Graphic::SetLayoutDirty() { Layout::Mark(rect()); }

void Graphic::SetColour(const Colour& colour) {
  if (std::exchange(colour_, colour) != colour) SetDirty();
}

float Graphic::UnitsPerPixel(float picturePixelsPerUnit) const {
  const Canvas* canvas = this->canvas();
  return (canvas != nullptr ? canvas->referencePixelsPerUnit : 100) / picturePixelsPerUnit;
}

void Graphic::OnPopulateMesh(Geometry& geometry) {
  geometry.AddQuad(rect().area(), {{0, 0}, {1, 1}}, packedColour());
}

void Graphic::CrossFade(const Colour& target, float seconds, bool withAlpha) {
  fade_.Stop();
  const Colour to(glm::vec3(target), withAlpha ? target.a : tint_.a);
  if (seconds <= 0 || !isActiveAndEnabled()) {
    tint_ = to;
  } else if (tint_ != to) {
    fade_ = Run(Fade(to, seconds));
  }
}

void Graphic::CrossFadeAlpha(float alpha, float seconds) { CrossFade({glm::vec3(tint_), alpha}, seconds); }

Steps Graphic::Fade(Colour target, float seconds) {
  const Colour from = tint_;
  for (float passed = 0; passed < seconds;) {
    co_await NextFrame{};
    passed += Engine::Current().clock().unscaledDelta;
    tint_ = glm::mix(from, target, std::min(passed / seconds, 1.f));
  }
}

}  // namespace engine
