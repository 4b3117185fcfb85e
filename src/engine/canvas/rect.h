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

// A component that is notified by the Rect of its object when the rectangle's size has changed.
struct ResizeListener {
  virtual ~ResizeListener() = default;
  virtual void OnResized() = 0;
};

// The rectangle of an object on a canvas. Its two anchors are points of the parent's rectangle (0 to 1 on
// each axis). Its size is the distance between the anchors plus sizeDelta. Its pivot, which is the object's
// origin, is placed at anchoredPosition, relative to the point at the pivot's ratio between the anchors.
// Every object on a canvas has a Rect; widgets add it by themselves.
class Rect final : public Component {
 public:
  Rect();

  // -- Settings. A change immediately affects everything below, too.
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

  // Offset of the lower left corner from anchorMin, and of the upper right corner from anchorMax.
  glm::vec2 offsetMin() const;
  glm::vec2 offsetMax() const;
  void SetOffsetMin(glm::vec2 offset);
  void SetOffsetMax(glm::vec2 offset);

  // Shorthands that set several of the values above together, for templates.
  Rect& Place(glm::vec2 anchor, glm::vec2 position, glm::vec2 size);             // keeps the pivot
  Rect& Fill(float left = 0, float bottom = 0, float right = 0, float top = 0);  // the parent minus margins
  void SetSize(glm::vec2 size);                                                  // works with any anchors
  void SetSize(int axis, float size);

  // -- Results
  glm::vec2 size() const;
  Area area() const;                         // in the object's own space, whose origin is the pivot
  std::array<glm::vec3, 4> corners() const;  // in the world: lower left, upper left, upper right, lower right
  Rect* parent() const;
  Canvas* canvas() const;  // the nearest canvas at or above the object

  // Converts a point of the screen (pixels from the lower left corner) to the object's own space. None if the
  // rectangle is scaled to zero.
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
  // Updates the object's position, and everything below, from the settings and the parent.
  void Refresh();

  glm::vec2 anchorMin_{.5f}, anchorMax_{.5f}, pivot_{.5f}, sizeDelta_{100};
  mutable glm::vec3 anchoredPosition_{0};
  mutable glm::vec3 written_{0};  // local position at the last refresh, to notice moves by other code
  Area known_;                    // area() at the last refresh
  const Object* hangsOn_ = nullptr;
  std::uint32_t id_ = 0;  // unique, never reused
  // Other components of the same object, which the canvas needs every frame.
  Canvas* canvas_ = nullptr;
  CanvasGroup* group_ = nullptr;
  Graphic* graphic_ = nullptr;
  Mask* mask_ = nullptr;
};

// Returns the object's Rect, or null.
Rect* FindRect(const Object& object);
// Returns the object's Rect, and adds one if there is none.
Rect& RectOf(Object& object);

}  // namespace engine
