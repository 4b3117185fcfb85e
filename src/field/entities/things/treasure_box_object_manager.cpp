#include "field/entities/things/treasure_box_object_manager.h"

#include <algorithm>

#include "engine/scene/maths.h"
#include "field/look/box_models.h"

namespace field {

namespace {

// The effects with which boxes for the player appear, in the colour of each box.
struct AppearEffect {
  int modelId;
  const char* name;
};
constexpr AppearEffect kAppearEffects[] = {
    {600001001, "500100301"}, {600002001, "500100302"}, {600003001, "500100303"},
    {600004001, "500100304"}, {600005001, "500100305"}, {600005002, "500100305"},
    {600006001, "500100302"}, {600007001, "500100303"}, {600008001, "500100304"}};

}  // namespace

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
  if (!withEffect) return;
  const auto* own = std::ranges::find(kAppearEffects, modelId, &AppearEffect::modelId);
  if (own == std::end(kAppearEffects)) return box.Appear();
  box.view().Appear();
  if (displayMode() == DisplayMode::Display3D)
    map_.effects->CreateEffectOneShot(own->name, {.position = position});
}

void TreasureBoxObjectManager::SetOpen(const std::string& uniqId) {
  if (auto* box = Get(uniqId)) box->Become(OpenedBox(box->look().modelId));
}

}  // namespace field
