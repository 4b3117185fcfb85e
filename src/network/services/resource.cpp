#include "network/services/resource.h"

#include "network/services/game_hooks.h"

namespace network::services {

bool Refused(const ErrorInfo& error, const Refusal& refusal) {
  if (!error.Is(refusal.code) || (refusal.status != 0 && refusal.status != error.status)) return false;
  if (refusal.shown) framework::Call(gameHooks.showMessage, error.message);
  return true;
}

}  // namespace network::services
