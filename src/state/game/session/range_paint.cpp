#include "state/game/session/range_paint.h"

#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

void RangePaint::Reflect(const std::optional<network::records::Wow>& used) {
  order_.Check(session_.outdated, &Outdated::player);
  readyAt_ = (used ? used->updated : Now()) + session_.constants.rangePaintRecoverTime;
}

}  // namespace state
