#pragma once

#include <functional>
#include <string>
#include <vector>

// The requests about spots. What a check-in changes beyond the screen that asked for it is applied here.
namespace state {
class GameWork;
}
namespace network::records {
struct SpotsResponse;
namespace Spots {
struct SpotsCheckinResponse;
}
}  // namespace network::records

namespace field {
struct Map;
}

namespace field::SpotUpdater {

using Checkin = network::records::Spots::SpotsCheckinResponse;

void GetSpots(const std::vector<std::string>& spotIds,
              std::function<void(const std::vector<network::records::SpotsResponse>&)> onSuccess);
// onFailure gets the code of a refusal: no such spot, not one for a check-in, or not at this time.
void PutSpotsCheckin(const Map& map, state::GameWork& game, const std::string& spotId,
                     std::function<void(const Checkin&)> onSuccess,
                     std::function<void(const std::string& errorCode)> onFailure);

}  // namespace field::SpotUpdater
