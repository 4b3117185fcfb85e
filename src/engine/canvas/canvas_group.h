#pragma once

#include "engine/canvas/graphic.h"

namespace engine {

// Alpha, touches and usability of everything at and below its object.
class CanvasGroup : public Component {
 public:
  float alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = alpha; }
  bool takesHits() const { return takesHits_; }
  void SetTakesHits(bool takesHits) { takesHits_ = takesHits; }
  bool interactable() const { return interactable_; }
  void SetInteractable(bool interactable) { interactable_ = interactable; }
  bool ignoresParents() const { return ignoresParents_; }
  void SetIgnoresParents(bool ignore) { ignoresParents_ = ignore; }

  void OnCreate() override;
  void OnDestroy() override;

 private:
  float alpha_ = 1;
  bool takesHits_ = true;
  bool interactable_ = true;
  bool ignoresParents_ = false;
};

// Shows what lies below its object, and takes hits there, only within its own rectangle.
class Mask : public Component, public HitFilter {
 public:
  bool IsRaycastLocationValid(glm::vec2 screen, const Camera* camera) const override;
  void OnCreate() override;
  void OnDestroy() override;
};

}  // namespace engine
