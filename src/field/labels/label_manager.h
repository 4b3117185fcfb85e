#pragma once

#include <memory>
#include <optional>

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "field/camera/field_camera.h"
#include "field/world/block_manager.h"
#include "ui/roots/layers.h"

namespace field {

// Labels on a canvas of their own, over the map and below all screens; they go with the map.
// Self::kCanvasOrder says what they cover, Self::kCastOrder what gets a tap before them, and each label
// whether it takes one.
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
