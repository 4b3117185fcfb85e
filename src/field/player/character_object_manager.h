#pragma once

#include "field/entities/things/field_object_manager.h"
#include "field/player/character_object_controller.h"

namespace state {
class GameWork;
}

namespace field {

// Shows the characters on the map, each under the id of its player.
class CharacterObjectManager : public FieldObjectManager<CharacterObjectController> {
 public:
  CharacterObjectManager(const Map& map, const state::GameWork& game)
      : FieldObjectManager(map), game_(game) {}

  CharacterObjectController* player() const;  // null before PlacePlayer
  // Puts the player's character at the player's location, or in the middle of the map while that is unknown.
  CharacterObjectController& PlacePlayer();
  CharacterObjectController& Activate(const std::string& uniqId, int prefabId, const glm::vec3& position);

  void OnStart() override;
  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return 1; }
  std::string GetName() const override { return "CharacterObject"; }

 private:
  const state::GameWork& game_;
};

// Returns the player's character, or null if it isn't on a map.
inline CharacterObjectController* PlayerFigure(const Map& map) {
  return map.characters ? map.characters->player() : nullptr;
}

}  // namespace field
