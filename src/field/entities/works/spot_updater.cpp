#include "field/entities/works/spot_updater.h"

#include "field/entities/works/city_block_spot_manager.h"
#include "field/world/map.h"
#include "framework/objects/call.h"
#include "network/records/spots.h"
#include "network/services/spots.h"
#include "state/game/game_work.h"

namespace field::SpotUpdater {

using namespace network::services;

void GetSpots(const std::vector<std::string>& spotIds,
              std::function<void(const std::vector<network::records::SpotsResponse>&)> onSuccess) {
  std::make_shared<MySpots>()->Get(spotIds, std::move(onSuccess));
}

void PutSpotsCheckin(const Map& map, state::GameWork& game, const std::string& spotId,
                     std::function<void(const Checkin&)> onSuccess,
                     std::function<void(const std::string& errorCode)> onFailure) {
  std::make_shared<MySpotsCheckin>()->Put(
      spotId,
      [&map, &game, onSuccess = std::move(onSuccess)](const Checkin& checkin) {
        SpotWork* spot = map.spots ? map.spots->GetSpotWork(checkin.id) : nullptr;
        if (spot != nullptr) spot->Checkin(checkin);
        game.ReflectCheckin(checkin);
        framework::Call(onSuccess, checkin);
      },
      std::move(onFailure));
}

}  // namespace field::SpotUpdater
