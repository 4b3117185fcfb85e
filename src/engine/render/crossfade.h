#pragma once

#include "engine/render/camera.h"

namespace engine {

// Turns the picture of the camera on its object into that of another one.
class Crossfade : public Component {
 public:
  // 0: only its own camera draws; 1: only the other one.
  void Operate(Camera& other, float ratio);
  void OnDestroy() override;

 private:
  Ref<Camera> other_;
  Target target_;
};

}  // namespace engine
