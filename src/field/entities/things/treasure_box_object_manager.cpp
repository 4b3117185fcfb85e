#include "field/entities/things/treasure_box_object_manager.h"

#include "engine/scene/maths.h"

namespace App::Field::Maps {

void TreasureBoxObjectManager::Activate(const std::string& uniqId, int modelId, const glm::vec3& position,
                                        float degrees) {
  ThingObjectController& box = CreateIfNotExist(uniqId).block;
  box.Initialize(uniqId, {.modelId = modelId, .turns = false, .takesTaps = false}, position);
  box.object().SetLocalRotation(engine::FromEuler({0, degrees, 0}));
  box.SetDisplayMode(displayMode());
  box.SetState(ThingObjectController::State::Lively);
  box.Appear();
}

void TreasureBoxObjectManager::SetOpen(const std::string& uniqId) {
  if (auto* box = Get(uniqId)) box->view().Hop();
}

}  // namespace App::Field::Maps
