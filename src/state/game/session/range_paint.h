#pragma once

#include <cstdint>
#include <optional>

#include "state/game/session/session_context.h"

namespace network::records {
struct Wow;
}

namespace state {

// The paint of everything around the player, free once in a while.
class RangePaint {
 public:
  explicit RangePaint(SessionContext& session) : m_Session(session) {}

  std::int64_t readyAt() const { return m_ReadyAt; }  // Unix seconds

  void Reflect(const std::optional<network::records::Wow>& used);  // none: just now

 private:
  SessionContext& m_Session;
  ReplyOrder m_Order;
  std::int64_t m_ReadyAt = 0;
};

}  // namespace state
