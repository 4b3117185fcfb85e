#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/event.h"
#include "state/game/session/session_context.h"

namespace network::records {
struct Harvest;
}

namespace state {

// Walk stones that the player's fields have brought today. The server counts them, up to a maximum.
class HarvestOfDay {
 public:
  explicit HarvestOfDay(const SessionContext& session) : m_Session(session) {}

  std::int64_t earned() const { return m_Earned; }
  std::int64_t earnedMax() const { return m_EarnedMax; }
  // More stones were harvested than before, and they count.
  engine::Event<std::int64_t /*earned*/, std::int64_t /*earnedMax*/> onEarned;

  void Reflect(const std::optional<network::records::Harvest>& harvest);

 private:
  const SessionContext& m_Session;
  std::optional<std::int64_t> m_Updated;  // the first of the day; none before the first record
  std::int64_t m_Earned = 0, m_EarnedMax = 0;
};

}  // namespace state
