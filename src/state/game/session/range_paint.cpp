#include "state/game/session/range_paint.h"

#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace App::Work {

void RangePaint::Reflect(const std::optional<Network::Entity::Wow>& used) {
  m_Order.Check(m_Session.updateRequest.player);
  m_ReadyAt = (used ? used->updated : Now()) + m_Session.constants.rangePaintRecoverTime;
}

}  // namespace App::Work
