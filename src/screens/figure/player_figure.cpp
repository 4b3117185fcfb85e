#include "screens/figure/player_figure.h"

#include "field/entities/character_object_manager.h"
#include "field/world/map_location_observer.h"
#include "framework/location/gps_manager.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "tiles/convert.h"

namespace App::Sequence {

using namespace Field::Maps;

CharacterObjectController* PlayerFigure() {
  const auto* characters = CharacterObjectManager::instance();
  const auto* game = Work::GameWork::instance();
  const auto* player = game != nullptr ? game->playerWork() : nullptr;
  return characters != nullptr && player != nullptr ? characters->Get(player->uniqId) : nullptr;
}

CharacterObjectController& PlacePlayerFigure() {
  const auto& centre = MapLocationObserver::instance()->centerLocation();
  const Work::PlayerWork& player = *Work::GameWork::instance()->playerWork();
  return CharacterObjectManager::instance()->Activate(
      player.uniqId, player.skinWork != nullptr ? player.skinWork->prefabId : 0,
      Convert::CalculateWorldPosition(centre,
                                      Fwk::Core::GPSManager::instance()->location().value_or(centre)));
}

}  // namespace App::Sequence
