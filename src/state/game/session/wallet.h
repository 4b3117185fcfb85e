#pragma once

#include <cstdint>
#include <optional>

#include "state/game/session/session_context.h"

namespace network::records {
struct WalkStone;
}

namespace state {

// What the player pays with.
class Wallet {
 public:
  explicit Wallet(SessionContext& session) : m_Session(session) {}

  std::int64_t freeWalkStone() const { return m_Free; }
  std::int64_t paidWalkStone() const { return m_Paid; }
  std::int64_t walkStone() const { return m_Free + m_Paid; }
  std::int32_t gold() const { return m_Gold; }
  void SetGold(std::int32_t gold) { m_Gold = gold; }

  void ReflectWalkStone(const std::optional<network::records::WalkStone>& walkStone);

 private:
  SessionContext& m_Session;
  ReplyOrder m_Order;
  std::int64_t m_Free = 0, m_Paid = 0;
  std::int32_t m_Gold = 0;
};

}  // namespace state
