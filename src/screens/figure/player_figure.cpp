#include "screens/figure/player_figure.h"

#include "field/entities/character_object_manager.h"
#include "field/world/map_location_observer.h"
#include "framework/location/gps_manager.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "tiles/convert.h"

namespace screens {

using namespace field;

CharacterObjectController* PlayerFigure() {
  const auto* characters = CharacterObjectManager::instance();
  const auto* game = state::GameWork::instance();
  const auto* player = game != nullptr ? game->playerWork() : nullptr;
  return characters != nullptr && player != nullptr ? characters->Get(player->uniqId) : nullptr;
}

CharacterObjectController& PlacePlayerFigure() {
  const auto& centre = MapLocationObserver::instance()->centerLocation();
  const state::PlayerWork& player = *state::GameWork::instance()->playerWork();
  return CharacterObjectManager::instance()->Activate(
      player.uniqId, player.skinWork != nullptr ? player.skinWork->prefabId : 0,
      tiles::Convert::CalculateWorldPosition(centre,
                                             framework::GPSManager::instance()->location().value_or(centre)));
}

}  // namespace screens
