#pragma once

#include "engine/canvas/graphic.h"

namespace engine {

// A component that is notified when a CanvasGroup at or above it may have made controls usable or unusable.
struct GroupListener {
  virtual ~GroupListener() = default;
  virtual void OnGroupChanged() = 0;
};

// A gradual change of the colours that graphics show.
struct Recolouring {
  Colour (*of)(Graphic::Role role, const Colour& seen, float share) = nullptr;
  float share = 0;  // progress of the change, 0 to 1
  bool operator==(const Recolouring&) const = default;
};

// CanvasGroup sets the alpha and the colours of its object and everything below, and whether touches and
// controls work there. When touches are turned off, the selected control there is deselected.
class CanvasGroup : public Component {
 public:
  float alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = alpha; }
  bool takesHits() const { return takesHits_; }
  void SetTakesHits(bool takesHits);
  bool interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  // Returns false if any group at or above the object is not interactable.
  static bool IsInteractable(const Object& object);

  const Recolouring* recolouring = nullptr;  // null for none; may change at any time
  // False while something disappears: it still takes hits, but text can already be typed behind it.
  bool coversText = true;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Tell();

  float alpha_ = 1;
  bool takesHits_ = true;
  bool interactable_ = true;
};

// Mask clips everything below its object to its own rectangle, both for drawing and for touches.
class Mask : public Component, public HitFilter {
 public:
  bool IsRaycastLocationValid(glm::vec2 screen) const override;
  void OnCreate() override;
  void OnDestroy() override;
};

}  // namespace engine
