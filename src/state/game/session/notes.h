#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/request/shared_records.h"
#include "state/game/session/session_context.h"

namespace state {

// The notes that the player can still write, and the last that were written.
class Notes {
 public:
  using Recent = std::optional<std::vector<network::records::Note>>;

  explicit Notes(SessionContext& session) : m_Session(session) {}

  std::int32_t remainCount() const { return m_RemainCount; }
  const Recent& recent() const { return m_Recent; }  // none until a reply brought some
  int changes() const { return m_Changes; }          // since the session began

  void Reflect(const std::optional<network::records::NoteRemain>& remain, const Recent& recent = {});

 private:
  SessionContext& m_Session;
  ReplyOrder m_Order;
  std::int32_t m_RemainCount = 0;
  Recent m_Recent;
  std::int64_t m_RecentTime = 0;  // when they were written: an old answer may come last
  int m_Changes = 0;
};

}  // namespace state
