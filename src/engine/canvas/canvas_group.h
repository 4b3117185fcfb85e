#pragma once

#include "engine/canvas/graphic.h"

namespace engine {

// Told when controls at or below a group may have become usable or not.
struct GroupListener {
  virtual ~GroupListener() = default;
  virtual void OnGroupChanged() = 0;
};

// Other colours for what graphics show.
struct Recolouring {
  Colour (*of)(const Graphic& graphic, const Colour& seen, float share) = nullptr;
  float share = 0;  // how far the change has come, up to 1
  bool operator==(const Recolouring&) const = default;
};

// Alpha, touches, usability and colours of everything at and below its object. Once it takes no more touches,
// nothing there is selected any longer.
class CanvasGroup : public Component {
 public:
  float alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = alpha; }
  bool takesHits() const { return takesHits_; }
  void SetTakesHits(bool takesHits);
  bool interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  // Whether no group at or above the object forbids its use.
  static bool IsInteractable(const Object& object);

  const Recolouring* recolouring = nullptr;  // may change at any time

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

// Shows what lies below its object, and takes hits there, only within its own rectangle.
class Mask : public Component, public HitFilter {
 public:
  bool IsRaycastLocationValid(glm::vec2 screen) const override;
  void OnCreate() override;
  void OnDestroy() override;
};

}  // namespace engine
