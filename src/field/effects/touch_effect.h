#pragma once

#include <map>

#include "engine/render/camera.h"
#include "field/effects/effect_manager.h"

namespace field {

struct Map;

// Shows a mark of light under each finger on the screen, which follows the finger with a trail and fades when
// it is lifted. The camera on the same object draws only these marks, and is enabled only while there are
// any.
class TouchEffect : public engine::Component {
 public:
  explicit TouchEffect(const Map& map) : map_(map) {}

  void OnCreate() override { camera_ = object().Get<engine::Camera>(); }
  void OnUpdate() override;

 private:
  struct Touch {
    EffectManager::Player mark;
    engine::Ref<engine::Object> trail;
  };
  Touch Begin(const glm::vec3& position);
  static void End(Touch& touch);

  const Map& map_;
  engine::Ref<engine::Camera> camera_;
  std::map<int, Touch> touches_;  // keyed by the finger's index
  float fading_ = 0;              // seconds until the last mark has gone
};

void BuildTouchEffect(engine::Object& object, const Map& map, int layer);

}  // namespace field
