#pragma once

#include "field/entities/character_object_controller.h"

namespace App::Field::Maps {

// The characters on the field, each under the id of its player.
class CharacterObjectManager : public BlockManager<CharacterObjectManager, CharacterObjectController> {
 public:
  CharacterObjectController& Activate(const std::string& uniqId, const std::string& name, int prefabId,
                                      const glm::vec3& position);
  void SetDisplayMode(DisplayMode displayMode);

  void OnStart() override;
  void OnLateUpdate() override;

 protected:
  int GetDeactiveBlockCapacity() const override { return 1; }
  std::string GetName() const override { return "CharacterObject"; }

 private:
  DisplayMode m_DisplayMode = DisplayMode::Off;
};

}  // namespace App::Field::Maps
