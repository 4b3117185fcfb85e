#include "field/entities/character_object_manager.h"

#include "field/camera/camera_controller.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"

namespace field {

CharacterObjectController& CharacterObjectManager::Activate(const std::string& uniqId, int prefabId,
                                                            const glm::vec3& position) {
  CharacterObjectController& character = CreateIfNotExist(uniqId).block;
  character.Initialize(uniqId, prefabId, position);
  character.SetDisplayMode(displayMode());
  return character;
}

void CharacterObjectManager::OnStart() {
  FieldObjectManager::OnStart();
  using VisualLevel = ZoomLevelObserver::VisualLevel;
  ZoomLevelObserver::instance().onVisualLevelChanged.Add(*this, [this](VisualLevel level) {
    SetDisplayMode(level == VisualLevel::BlocksObject3d ? DisplayMode::Display3D : DisplayMode::Display2D);
  });
}

void CharacterObjectManager::OnLateUpdate() {
  const auto* camera = MainCamera::instance();
  const auto* rig = CameraController::instance();
  const auto* map = MapManager::instance();
  const bool isScaled =
      camera != nullptr && rig != nullptr && map != nullptr && camera->IsMode(MainCamera::Percent);
  activeUniqIdBlockDictionary().ForEach([&](const std::string&, CharacterObjectController& character) {
    if (isScaled) {
      const glm::vec3 fromMiddle = character.position() - rig->rootRelativePosition();
      character.SetMapPosition(glm::vec3(fromMiddle.x, 0, fromMiddle.z) * map->scaling().total);
    } else {
      character.ResetMapPosition();
    }
    character.UpdateView();
  });
}

}  // namespace field
