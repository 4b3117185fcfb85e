#include "field/entities/things/treasure_box_object_manager.h"

#include "engine/scene/maths.h"
#include "field/look/box_models.h"

namespace field {

namespace {

// Each in the colour of its box.
constexpr std::pair<int, const char*> kAppearEffects[] = {
    {600001001, "500100301"}, {600002001, "500100302"}, {600003001, "500100303"},
    {600004001, "500100304"}, {600005001, "500100305"}, {600005002, "500100305"},
    {600006001, "500100302"}, {600007001, "500100303"}, {600008001, "500100304"}};

}  // namespace

void TreasureBoxObjectManager::Activate(const std::string& uniqId, int modelId, const glm::vec3& position,
                                        float degrees) {
  ThingObjectController& box = CreateIfNotExist(uniqId).block;
  box.Initialize(uniqId, {.modelId = modelId, .turns = false, .takesTaps = false}, position);
  box.object().SetLocalRotation(engine::FromEuler({0, degrees, 0}));
  Join(box);
  box.SetState(ThingObjectController::State::Lively);
  box.view().Appear();
  if (displayMode() != DisplayMode::Display3D) return;
  for (const auto& [model, effect] : kAppearEffects) {
    if (model == modelId) EffectManager::CreateEffectOneShot(effect, {.position = position});
  }
}

void TreasureBoxObjectManager::SetOpen(const std::string& uniqId) {
  if (auto* box = Get(uniqId)) box->Become(OpenedBox(box->look().modelId));
}

}  // namespace field
