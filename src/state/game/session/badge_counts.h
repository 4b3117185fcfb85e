#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/scene/ref.h"
#include "state/game/session/session_context.h"

namespace network::records {
struct BadgeCountResult;
}

namespace state {

// How much waits for the player in the boxes of the home screen.
class BadgeCounts : public engine::Tracked {
 public:
  explicit BadgeCounts(SessionContext& session) : m_Session(session) {}

  std::int32_t presentBox() const { return m_PresentBox; }
  std::int32_t achievementUnlock() const { return m_AchievementUnlock; }
  std::int32_t limitedAchievementUnlock() const { return m_LimitedAchievementUnlock; }

  void Reflect(const std::optional<network::records::BadgeCountResult>& badge);
  void Fetch(std::function<void()> onSuccess);  // from the server

 private:
  SessionContext& m_Session;
  ReplyOrder m_Order;
  std::int32_t m_PresentBox = 0, m_AchievementUnlock = 0, m_LimitedAchievementUnlock = 0;
};

}  // namespace state
