#include "state/game/session/wallet.h"

#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

void Wallet::ReflectWalkStone(const std::optional<network::records::WalkStone>& walkStone) {
  if (!m_Session.isEnabled) return;
  bool& request = m_Session.updateRequest.walkStone;
  if (!walkStone) {
    request = true;
    return;
  }
  m_Order.Check(m_Session.updateRequest, &UpdateRequest::walkStone);
  const auto free = ReadCount("freeWalkStone", walkStone->freeWalkStone);
  const auto paid = ReadCount("paidWalkStone", walkStone->paidWalkStone);
  if (!free || !paid) request = true;
  m_Free = free.value_or(m_Free);
  m_Paid = paid.value_or(m_Paid);
}

}  // namespace state
