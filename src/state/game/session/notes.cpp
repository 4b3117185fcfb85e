#include "state/game/session/notes.h"

#include "state/game/reading/reading.h"

namespace state {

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
