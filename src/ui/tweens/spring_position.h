#pragma once

#include <optional>

#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace ui {

// Pulls its object to a place by a spring, whatever the frame rate, and rests once it is there.
class SpringPosition : public engine::Component {
 public:
  // What isn't given stays as it was.
  struct Options {
    std::optional<float> strength{};
    std::optional<bool> worldSpace{};
    std::function<void()> onFinish{};  // in place of all former listeners
  };
  // An object that is on its way already turns to the new place.
  static SpringPosition& Begin(engine::Object& object, const glm::vec3& target) {
    return Begin(object, target, {});
  }
  static SpringPosition& Begin(engine::Object& object, const glm::vec3& target, Options options);

  glm::vec3 m_Target{0};
  float m_Strength = 10;
  bool m_WorldSpace = false;  // else m_Target is the place on its canvas, or in its parent
  engine::Event<> onFinish;

  void OnEnable() override { threshold_ = 0; }
  void OnUpdate() override;

 private:
  glm::vec3 position() const;
  void SetPosition(const glm::vec3& position);

  float threshold_ = 0;  // squared distance that counts as being there; 0: not measured yet
};

}  // namespace ui
