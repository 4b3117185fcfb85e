#include "state/game/session/range_paint.h"

#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

void RangePaint::Reflect(const std::optional<network::records::Wow>& used) {
  m_Order.Check(m_Session.updateRequest, &UpdateRequest::player);
  m_ReadyAt = (used ? used->updated : Now()) + m_Session.constants.rangePaintRecoverTime;
}

}  // namespace state
