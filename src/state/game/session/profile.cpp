#include "state/game/session/profile.h"

#include "network/services/players.h"

namespace state {

std::vector<std::int32_t> Profile::chosenAppeals() const {
  return network::services::MyPlayerAppeals::LastChoice().value_or(appeals);
}

}  // namespace state
