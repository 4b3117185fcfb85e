#include "field/camera/place_of_map.h"

#include <glm/ext/matrix_transform.hpp>

#include "field/camera/camera_controller.h"
#include "field/world/map.h"

namespace field {

glm::mat4 PlaceOfMap(const Map& map) {
  const auto* rig = map.rig.get();
  const auto* camera = map.mainCamera.get();
  // Close-ups show the map at full size, even if the rig was left zoomed out.
  const bool isFromAfar = camera != nullptr && camera->IsMode(MainCamera::Percent);
  if (rig == nullptr || !isFromAfar || camera->IsMode(MainCamera::PlayerCreation)) return glm::mat4(1);
  return glm::translate(glm::scale(glm::mat4(1), glm::vec3(rig->target().mapScale())),
                        -rig->target().rootRelativePosition());
}

void StaysOnMap::OnLateUpdate() {
  const glm::mat4 place = PlaceOfMap(map_);
  object().SetLocalPosition(place[3]);
  object().SetLocalScale(glm::vec3(place[0][0]));
}

}  // namespace field
