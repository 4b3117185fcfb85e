#pragma once

#include <memory>
#include <optional>

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "field/camera/field_camera.h"
#include "field/world/block_manager.h"
#include "ui/roots/layers.h"

namespace field {

// Base of the managers of labels. They have a separate canvas over the map and below all screens, which is
// visible as long as the map is. Self::kCanvasOrder is the order of the canvas, and Self::kCastOrder the
// order in which it gets taps. Each label decides whether it takes a tap.
template <class Self, class Label>
class LabelManager : public BlockManager<Label> {
 public:
  using BlockManager<Label>::BlockManager;

  void OnCreate() override {
    ui::AddScreenCanvas(this->object(), Self::kCanvasOrder);
    this->m_Prefab = Label::Build;
    if (auto* events = engine::EventSystem::Find())
      cast_ = events->AddFieldCast(Self::kCastOrder, [this](glm::vec2 screen) { return HitAt(screen); });
  }
  void OnStart() override { DrawWithMap(*this->object().template Get<engine::Canvas>(), this->map_); }
  void OnDestroy() override {
    cast_.reset();
    BlockManager<Label>::OnDestroy();
  }

 private:
  std::optional<engine::Hit> HitAt(glm::vec2 screen) const {
    std::optional<engine::Hit> hit;
    this->live().ForEach([&](const std::string&, const Label& label) {
      if (!hit) hit = label.HitAt(screen);
    });
    return hit;
  }

  std::shared_ptr<void> cast_;
};

}  // namespace field
