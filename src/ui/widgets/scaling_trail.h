#pragma once

#include "engine/render/ribbon.h"

namespace ui {

// Keeps the width of the trail on its object in step with the scale of a target.
class ScalingTrail : public engine::Component {
 public:
  engine::Ref<engine::Object> m_Target;  // null: the trail's own object

  void OnCreate() override {
    if (!m_Target) m_Target = object();
    if (const auto* trail = object().Get<engine::Trail>()) trailWidthMultiplier_ = trail->widthMultiplier;
  }
  void OnUpdate() override {
    auto* trail = object().Get<engine::Trail>();
    if (trail != nullptr && m_Target) {
      trail->widthMultiplier = trailWidthMultiplier_ * m_Target->localScale().x;
    }
  }

 private:
  float trailWidthMultiplier_ = 1;
};

}  // namespace ui
