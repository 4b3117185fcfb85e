#pragma once

#include <array>
#include <optional>

#include "engine/canvas/area.h"
#include "engine/scene/object.h"

namespace engine {

class Canvas;
class CanvasGroup;
class Graphic;
class Mask;

// Told by the Rect of its object when the rectangle's size has changed.
struct ResizeListener {
  virtual ~ResizeListener() = default;
  virtual void OnResized() = 0;
};

// The rectangle of an object on a canvas. It hangs between two anchors (0 to 1 across the parent's
// rectangle): its size is the distance of the anchors plus sizeDelta, its pivot stands at anchoredPosition
// from the point that the pivot marks between the anchors. The pivot is the object's origin. Every object on
// a canvas has one; widgets add it by themselves.
class Rect final : public Component {
 public:
  Rect();

  // -- Settings. Each takes effect at once, below too.
  glm::vec2 anchorMin() const { return anchorMin_; }
  glm::vec2 anchorMax() const { return anchorMax_; }
  glm::vec2 pivot() const { return pivot_; }
  glm::vec2 anchoredPosition() const;
  glm::vec3 anchoredPosition3() const;
  glm::vec2 sizeDelta() const { return sizeDelta_; }
  void SetAnchorMax(glm::vec2 anchor);
  void SetAnchors(glm::vec2 min, glm::vec2 max);
  void SetAnchors(glm::vec2 both) { SetAnchors(both, both); }
  void SetPivot(glm::vec2 pivot);
  void SetAnchoredPosition(glm::vec2 position);  // keeps z
  void SetAnchoredPosition(glm::vec3 position);
  void SetSizeDelta(glm::vec2 size);

  // Distance of the lower left corner from the lower anchor, and of the upper right one from the upper.
  glm::vec2 offsetMin() const;
  glm::vec2 offsetMax() const;
  void SetOffsetMin(glm::vec2 offset);
  void SetOffsetMax(glm::vec2 offset);

  // Shorthands for templates.
  Rect& Place(glm::vec2 anchor, glm::vec2 position, glm::vec2 size);             // pivot as it is
  Rect& Fill(float left = 0, float bottom = 0, float right = 0, float top = 0);  // the parent, less margins
  void SetSize(glm::vec2 size);                                                  // whatever the anchors are
  void SetSize(int axis, float size);

  // -- What comes of them
  glm::vec2 size() const;
  Area area() const;                         // around the pivot, in the object's own space
  std::array<glm::vec3, 4> corners() const;  // in the world: lower left, upper left, upper right, lower right
  Rect* parent() const;
  Canvas* canvas() const;  // the nearest one at or above

  // A point of the screen (pixels from the lower left) in the rectangle's own space. None where that is
  // scaled down to nothing.
  std::optional<glm::vec2> ScreenToLocal(glm::vec2 screen) const;
  bool ContainsScreenPoint(glm::vec2 screen) const;

  void OnCreate() override;

 private:
  friend class Canvas;
  friend class CanvasGroup;
  friend class CanvasTree;
  friend class Graphic;
  friend class Mask;

  glm::vec2 ParentSize() const;
  glm::vec2 AnchorPoint() const;  // where anchoredPosition 0 lies in the parent's space
  void AdoptMove() const;
  // Brings the object's place, and everything below, in line with the settings and the parent.
  void Refresh();

  glm::vec2 anchorMin_{.5f}, anchorMax_{.5f}, pivot_{.5f}, sizeDelta_{100};
  mutable glm::vec3 anchoredPosition_{0};
  mutable glm::vec3 written_{0};  // the object's position as last set here; another one is somebody's move
  Area known_;                    // area() at the last refresh
  const Object* hangsOn_ = nullptr;
  std::uint32_t id_ = 0;  // no other rectangle ever has it
  // Other parts of the same object, which the canvas asks for every frame.
  Canvas* canvas_ = nullptr;
  CanvasGroup* group_ = nullptr;
  Graphic* graphic_ = nullptr;
  Mask* mask_ = nullptr;
};

// The object's Rect, or null.
Rect* FindRect(const Object& object);
// The object's Rect, added where there is none.
Rect& RectOf(Object& object);

}  // namespace engine
