#pragma once

#include <optional>

#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace ui {

// Pulls its object to a target with a spring, independently of the frame rate, and stops there.
class SpringPosition : public engine::Component {
 public:
  // Options that aren't given keep their former values.
  struct Options {
    std::optional<float> strength{};
    std::optional<bool> worldSpace{};
    std::function<void()> onFinish{};  // replaces all former listeners
  };
  // Moves an object to a target. An object that is already moving turns to the new target.
  static SpringPosition& Begin(engine::Object& object, const glm::vec3& target) {
    return Begin(object, target, {});
  }
  static SpringPosition& Begin(engine::Object& object, const glm::vec3& target, Options options);

  glm::vec3 m_Target{0};
  float m_Strength = 10;
  bool m_WorldSpace = false;  // false: m_Target is relative to the anchors or the parent
  engine::Event<> onFinish;

  void OnEnable() override { threshold_ = 0; }
  void OnUpdate() override;

 private:
  glm::vec3 position() const;
  void SetPosition(const glm::vec3& position);

  float threshold_ = 0;  // squared distance at which the object has arrived; 0: not measured yet
};

}  // namespace ui
