#include "field/player/character_object_manager.h"

#include "field/loading/zoom_level_observer.h"
#include "framework/location/gps_manager.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/skins.h"
#include "tiles/convert.h"

namespace field {

CharacterObjectController* CharacterObjectManager::player() const {
  const auto* player = game_.playerWork();
  return player != nullptr ? Get(player->uniqId) : nullptr;
}

CharacterObjectController& CharacterObjectManager::PlacePlayer() {
  const auto& centre = map_.centre->centerLocation();
  const auto place = framework::GPSManager::instance()->location().value_or(centre);
  const state::PlayerWork& player = *game_.playerWork();
  return Activate(player.uniqId, player.skinWork != nullptr ? player.skinWork->prefabId : 0,
                  tiles::Convert::CalculateWorldPosition(centre, place));
}

CharacterObjectController& CharacterObjectManager::Activate(const std::string& uniqId, int prefabId,
                                                            const glm::vec3& position) {
  CharacterObjectController& character = CreateIfNotExist(uniqId).block;
  character.Initialize(uniqId, prefabId, position);
  character.SetDisplayMode(displayMode());
  return character;
}

void CharacterObjectManager::OnStart() {
  FieldObjectManager::OnStart();
  game_.skins().onWorn.Add(*this, [this](const state::SkinWork& skin) {
    if (auto* character = player()) character->Dress(skin.prefabId);
  });
  using VisualLevel = ZoomLevelObserver::VisualLevel;
  map_.levels->onVisualLevelChanged.Add(*this, [this](VisualLevel level) {
    SetDisplayMode(level == VisualLevel::BlocksObject3d ? DisplayMode::Display3D : DisplayMode::Display2D);
  });
}

void CharacterObjectManager::OnLateUpdate() {
  if (auto* character = player())
    character->playerCircle().SetAutoPaint(game_.efficacies().IsRunning(masterdata::EfficacyKind::AutoPaint));
  live().ForEach([](const std::string&, CharacterObjectController& character) { character.UpdateView(); });
}

}  // namespace field
