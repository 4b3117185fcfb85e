#include "state/game/session/notes.h"

#include "state/game/reading/reading.h"

namespace state {

void Notes::Reflect(const std::optional<network::records::NoteRemain>& remain, const Recent& recent) {
  if (!m_Session.isEnabled) return;
  if (remain) {
    m_Order.Check(m_Session.updateRequest, &UpdateRequest::player);
    m_RemainCount = remain->count;
  }
  const std::int64_t time = NowMilliseconds();
  if (recent && time >= m_RecentTime) {
    m_Recent = recent;
    m_RecentTime = time;
  }
  ++m_Changes;
}

}  // namespace state
