#pragma once

#include <functional>
#include <string>
#include <vector>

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

// Requests about spots. Also applies what a check-in changes outside the screen that requested it.
namespace field::SpotUpdater {

using Checkin = network::records::Spots::SpotsCheckinResponse;

void GetSpots(const std::vector<std::string>& spotIds,
              std::function<void(const std::vector<network::records::SpotsResponse>&)> onSuccess);
// Checks in at a spot. If the server refuses, onFailure gets its error code: there is no such spot, it has no
// check-in, or it is closed now.
void PutSpotsCheckin(const Map& map, state::GameWork& game, const std::string& spotId,
                     std::function<void(const Checkin&)> onSuccess,
                     std::function<void(const std::string& errorCode)> onFailure);

}  // namespace field::SpotUpdater
