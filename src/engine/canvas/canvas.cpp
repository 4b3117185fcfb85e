#include "engine/canvas/canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas_tree.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"

namespace engine {

namespace {

std::vector<Canvas*> active;

}  // namespace

Canvas::Canvas() : tree_(std::make_unique<CanvasTree>(*this)) {}
Canvas::~Canvas() { std::erase(active, this); }

void Canvas::OnCreate() {
  static int last = 0;
  number_ = ++last;
  RectOf(object()).canvas_ = this;
  FitScreen();
}

void Canvas::OnDestroy() {
  if (Rect* rect = FindRect(object()); rect != nullptr && rect->canvas_ == this) rect->canvas_ = nullptr;
}

void Canvas::OnEnable() { active.push_back(this); }
void Canvas::OnDisable() { std::erase(active, this); }

const Canvas& Canvas::root() const {
  const Canvas* root = this;
  for (const Object* o = object().parent(); o != nullptr; o = o->parent()) {
    const Rect* rect = FindRect(*o);
    if (rect != nullptr && rect->canvas_ != nullptr) root = rect->canvas_;
  }
  return *root;
}

const std::vector<Canvas*>& Canvas::All() {
  static std::vector<Canvas*> all;
  all.clear();
  std::ranges::copy_if(active, std::back_inserter(all), [](const Canvas* c) { return c->isApart(); });
  const auto rank = [](const Canvas* c) {
    const Canvas& root = c->root();
    return std::tuple(!root.camera, root.camera ? root.camera->drawOrder : 0, c->order, c->number_);
  };
  if (!std::ranges::is_sorted(all, {}, rank)) std::ranges::sort(all, {}, rank);
  return all;
}

void Canvas::SetReferenceSize(glm::vec2 size, float match) {
  referenceSize_ = size;
  match_ = match;
}

void Canvas::SetScaleFactor(float factor) {
  referenceSize_ = {0, 0};
  factor_ = factor;
}

void Canvas::FitScreen() {
  if (&root() != this) return;
  const glm::vec2 screen = Screen::size();
  if (referenceSize_.x > 0 && referenceSize_.y > 0) {
    const glm::vec2 fits = screen / referenceSize_;
    factor_ = std::exp2(glm::mix(std::log2(fits.x), std::log2(fits.y), match_));
  }
  if (fitted_ == glm::vec3(screen, factor_)) return;
  fitted_ = glm::vec3(screen, factor_);
  Rect& rect = RectOf(object());
  object().SetLocalScale(glm::vec3(factor_));
  rect.SetAnchors({0, 0});
  rect.SetSizeDelta(screen / factor_);
  rect.SetAnchoredPosition(screen * rect.pivot());
  tree_->MarkAllDirty();
}

}  // namespace engine
