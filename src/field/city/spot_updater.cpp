#include "field/city/spot_updater.h"

#include "field/city/city_block_manager.h"
#include "field/city/city_game.h"
#include "framework/objects/call.h"

namespace App::Field::Maps::SpotUpdater {

using namespace Network::Service::My;

void GetSpots(const std::vector<std::string>& spotIds,
              std::function<void(const std::vector<Network::Entity::SpotsResponse>&)> onSuccess) {
  std::make_shared<MySpots>()->Get(spotIds, std::move(onSuccess));
}

void PutSpotsCheckin(const std::string& spotId, std::function<void(const Checkin&)> onSuccess,
                     std::function<void(const std::string& errorCode)> onFailure) {
  std::make_shared<MySpotsCheckin>()->Put(
      spotId,
      [onSuccess = std::move(onSuccess)](const Checkin& checkin) {
        Fwk::Core::Call(reflectCheckin, checkin);
        if (const auto& game = CityBlockManager::game) {
          game->LogCheckinSpot(checkin.id, checkin.checkinCount);
          if (checkin.badge) game->ReflectBadgeCount(*checkin.badge);
        }
        Fwk::Core::Call(onSuccess, checkin);
      },
      std::move(onFailure));
}

}  // namespace App::Field::Maps::SpotUpdater
