#pragma once

#include "engine/render/camera.h"
#include "framework/objects/singleton.h"

namespace field {

// Softens a cut: holds the field as it is drawn in this frame, and lets that picture fade over what comes
// next. Lives on the object of its engine::Camera, which draws after those of the field and works only
// meanwhile.
class CrossFadeCamera : public framework::SingletonBehaviour<CrossFadeCamera> {
 public:
  // Seconds, and how much of them has passed from the start: at 0.5 the picture begins half faded.
  void BeginCrossfade(float duration = .4f, float ratio = 0);
  void EndCrossfade();

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;

 private:
  engine::Ref<engine::Camera> m_Camera;
  std::shared_ptr<engine::Texture> m_Picture;
  std::shared_ptr<engine::Material> m_Material;
  bool m_CrossFadeStartRequest = false;
  float m_ElapsedTime = 0, m_Duration = 0;
};

}  // namespace field
