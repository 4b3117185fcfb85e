#pragma once

#include <map>

#include "engine/render/camera.h"
#include "field/effects/effect_manager.h"

namespace field {

struct Map;

// A mark of light under each finger on the screen, which follows it with a trail and fades when it lifts. Its
// camera, on the same object, sees nothing else, and works only while there are marks.
class TouchEffect : public engine::Component {
 public:
  explicit TouchEffect(const Map& map) : m_Map(map) {}

  void OnCreate() override { m_Camera = object().Get<engine::Camera>(); }
  void OnUpdate() override;

 private:
  struct Touch {
    EffectManager::Player mark;
    engine::Ref<engine::Object> trail;
  };
  Touch Begin(const glm::vec3& position);
  static void End(Touch& touch);

  const Map& m_Map;
  engine::Ref<engine::Camera> m_Camera;
  std::map<int, Touch> m_TouchDictionary;  // by the finger's index
  float m_Fading = 0;                      // seconds until the last mark has gone
};

void BuildTouchEffect(engine::Object& object, const Map& map, int layer);

}  // namespace field
