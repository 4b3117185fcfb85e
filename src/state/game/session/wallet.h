#pragma once

#include <cstdint>
#include <optional>

#include "state/game/session/session_context.h"

namespace network::records {
struct WalkStone;
}

namespace state {

// The player's money: walk stones and gold.
class Wallet {
 public:
  explicit Wallet(SessionContext& session) : session_(session) {}

  std::int64_t freeWalkStone() const { return free_; }
  std::int64_t paidWalkStone() const { return paid_; }
  std::int64_t walkStone() const { return free_ + paid_; }
  std::int32_t gold() const { return gold_; }
  void SetGold(std::int32_t gold) { gold_ = gold; }

  void ReflectWalkStone(const std::optional<network::records::WalkStone>& walkStone);

 private:
  SessionContext& session_;
  ReplyOrder order_;
  std::int64_t free_ = 0, paid_ = 0;
  std::int32_t gold_ = 0;
};

}  // namespace state
