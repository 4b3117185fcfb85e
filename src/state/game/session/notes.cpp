#include "state/game/session/notes.h"

namespace state {

void Notes::Reflect(const std::optional<network::records::NoteRemain>& remain, const Recent& recent) {
  if (!m_Session.isEnabled) return;
  if (remain) {
    m_Order.Check(m_Session.updateRequest, &UpdateRequest::player);
    m_RemainCount = remain->count;
  }
  if (recent) m_Recent = recent;
}

}  // namespace state
