#include "state/game/session/notes.h"

#include <algorithm>

#include "network/services/notes.h"
#include "state/game/reading/reading.h"

namespace state {

std::int32_t Notes::remainCount() const {
  const auto onTheirWay = static_cast<std::int32_t>(network::services::MyNotes::OnTheirWay().size());
  return std::max(0, remainCount_ - onTheirWay);
}

void Notes::Reflect(const std::optional<network::records::NoteRemain>& remain, const Recent& recent) {
  if (!session_.isEnabled) return;
  if (remain) {
    order_.Check(session_.outdated, &Outdated::player);
    remainCount_ = remain->count;
  }
  const std::int64_t time = NowMilliseconds();
  if (recent && time >= recentTime_) {
    recent_ = recent;
    recentTime_ = time;
  }
  ++changes_;
}

}  // namespace state
