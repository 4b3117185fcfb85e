#include "field/entities/works/spot_updater.h"

#include "field/city/city_block_manager.h"
#include "field/city/city_game.h"
#include "field/entities/works/registries.h"
#include "framework/objects/call.h"

namespace field::SpotUpdater {

using namespace network::services;

void GetSpots(const std::vector<std::string>& spotIds,
              std::function<void(const std::vector<network::records::SpotsResponse>&)> onSuccess) {
  std::make_shared<MySpots>()->Get(spotIds, std::move(onSuccess));
}

void PutSpotsCheckin(const std::string& spotId, std::function<void(const Checkin&)> onSuccess,
                     std::function<void(const std::string& errorCode)> onFailure) {
  std::make_shared<MySpotsCheckin>()->Put(
      spotId,
      [onSuccess = std::move(onSuccess)](const Checkin& checkin) {
        const auto* spots = CityBlockSpotManager::instance();
        SpotWork* spot = spots != nullptr ? spots->GetSpotWork(checkin.id) : nullptr;
        if (spot != nullptr) spot->Checkin(checkin);
        if (const auto& game = CityBlockManager::game) {
          game->LogCheckinSpot(checkin.id, checkin.checkinCount);
          if (checkin.badge) game->ReflectBadgeCount(*checkin.badge);
        }
        framework::Call(onSuccess, checkin);
      },
      std::move(onFailure));
}

}  // namespace field::SpotUpdater
