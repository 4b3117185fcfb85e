#pragma once

#include "field/entities/character_object_controller.h"
#include "field/entities/things/field_object_manager.h"

namespace field {

// The characters on the field, each under the id of its player.
class CharacterObjectManager : public FieldObjectManager<CharacterObjectManager, CharacterObjectController> {
 public:
  CharacterObjectController& Activate(const std::string& uniqId, int prefabId, const glm::vec3& position);

  void OnStart() override;
  void OnLateUpdate() override;

 protected:
  int GetDeactiveBlockCapacity() const override { return 1; }
  std::string GetName() const override { return "CharacterObject"; }
};

}  // namespace field
