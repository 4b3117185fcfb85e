#pragma once

#include <functional>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>

#include "engine/canvas/pointer.h"
#include "engine/scene/object.h"

namespace field {

// The endless ground. It gets the taps that nothing else on the map has handled, and tells its listeners
// which point of the world was tapped.
class WorldGround : public engine::Component, public engine::ClickHandler {
 public:
  static constexpr int kCastOrder = 1000;  // gets taps after solid bodies and blocks

  // Adds a listener, which is called as long as its owner lives.
  using Listener = std::function<void(const glm::vec3& worldPosition)>;
  template <class Owner>
  void AddListener(Owner& owner, Listener call) {
    onPointerClick_.Add(owner, std::move(call));
  }

  // Returns the point of the ground that the main camera shows at a screen position, or none above the
  // horizon.
  static std::optional<glm::vec3> GetWorldPosition(const glm::vec2& screenPosition);

  void OnPointerClick(engine::PointerEvent& event) override;

  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Event<glm::vec3> onPointerClick_;
  std::shared_ptr<void> cast_;
};

}  // namespace field
