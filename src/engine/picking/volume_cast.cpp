#include "engine/picking/volume_cast.h"

#include "engine/render/camera.h"
#include "engine/render/volume.h"

namespace engine {

std::shared_ptr<void> AddVolumeCast(EventSystem& events, float reach) {
  return events.AddFieldCast(0, [reach](glm::vec2 screen) -> std::optional<Hit> {
    const Camera* camera = Camera::Main();
    if (camera == nullptr) return std::nullopt;
    const auto hit = CastRay(camera->ScreenRay(screen), reach, camera->cullingMask);
    if (!hit) return std::nullopt;
    return Hit{.object = hit->volume->object(), .worldPosition = hit->point};
  });
}

}  // namespace engine
