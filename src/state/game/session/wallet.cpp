#include "state/game/session/wallet.h"

#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

void Wallet::ReflectWalkStone(const std::optional<network::records::WalkStone>& walkStone) {
  if (!session_.isEnabled) return;
  bool& request = session_.outdated.walkStone;
  if (!walkStone) {
    request = true;
    return;
  }
  order_.Check(session_.outdated, &Outdated::walkStone);
  const auto free = ReadCount("freeWalkStone", walkStone->freeWalkStone);
  const auto paid = ReadCount("paidWalkStone", walkStone->paidWalkStone);
  if (!free || !paid) request = true;
  free_ = free.value_or(free_);
  paid_ = paid.value_or(paid_);
}

}  // namespace state
