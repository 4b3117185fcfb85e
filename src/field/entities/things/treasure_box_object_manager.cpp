#include "field/entities/things/treasure_box_object_manager.h"

#include "engine/scene/maths.h"
#include "field/look/box_models.h"

namespace field {

void TreasureBoxObjectManager::Activate(const std::string& uniqId, int modelId, const glm::vec3& position,
                                        float degrees, bool withEffect) {
  ThingObjectController& box = CreateIfNotExist(uniqId).block;
  // Found boxes have their places around the character, and others are found before it stands on them.
  box.Initialize(uniqId,
                 {.modelId = modelId, .manners = {.turns = false, .makesRoom = false}, .takesTaps = false},
                 position);
  box.object().SetLocalRotation(engine::FromEuler({0, degrees, 0}));
  Join(box);
  box.SetState(ThingState::Lively);
  if (withEffect) box.Appear();
}

void TreasureBoxObjectManager::SetOpen(const std::string& uniqId) {
  if (auto* box = Get(uniqId)) box->Become(OpenedBox(box->look().modelId));
}

}  // namespace field
