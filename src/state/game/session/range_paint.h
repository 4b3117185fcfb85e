#pragma once

#include <cstdint>
#include <optional>

#include "state/game/session/session_context.h"

namespace network::records {
struct Wow;
}

namespace state {

// The range paint, which paints everything around the player and is free once in a while.
class RangePaint {
 public:
  explicit RangePaint(SessionContext& session) : session_(session) {}

  std::int64_t readyAt() const { return readyAt_; }  // Unix seconds

  void Reflect(const std::optional<network::records::Wow>& used);  // empty: the paint counts as used now

 private:
  SessionContext& session_;
  ReplyOrder order_;
  std::int64_t readyAt_ = 0;
};

}  // namespace state
