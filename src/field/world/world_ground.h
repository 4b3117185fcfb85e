#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>

#include "engine/canvas/pointer.h"
#include "engine/scene/object.h"

namespace field {

// The endless ground, which gets the taps that nothing else in the field has claimed, and tells its listeners
// where in the world they hit.
class WorldGround : public engine::Component, public engine::ClickHandler {
 public:
  static constexpr int kCastOrder = 1000;  // after solid bodies and blocks

  // Called as long as the owner lives.
  using Listener = std::function<void(const glm::vec3& worldPosition)>;
  template <class Owner>
  void AddListener(Owner& owner, Listener call) {
    onPointerClick_.Add(owner, std::move(call));
  }

  // The point of the ground that the main camera shows here; none above the horizon.
  static std::optional<glm::vec3> GetWorldPosition(const glm::vec2& screenPosition);

  void OnPointerClick(engine::PointerEvent& event) override;

  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Event<glm::vec3> onPointerClick_;
  std::shared_ptr<void> cast_;
};

}  // namespace field
