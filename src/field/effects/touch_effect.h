#pragma once

#include <map>

#include "engine/render/camera.h"
#include "field/effects/effect_manager.h"

namespace field {

// A mark of light under each finger on the screen, which follows it and fades when it lifts. Its camera, on
// the same object, sees nothing else, and works only while there are marks.
class TouchEffect : public engine::Component {
 public:
  void OnCreate() override { m_Camera = object().Get<engine::Camera>(); }
  void OnUpdate() override;

 private:
  engine::Ref<engine::Camera> m_Camera;
  std::map<int, EffectManager::Player> m_TouchDictionary;  // by the finger's index
  float m_Fading = 0;                                      // seconds until the last mark has gone
};

void BuildTouchEffect(engine::Object& object, int layer);

}  // namespace field
