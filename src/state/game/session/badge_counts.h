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

// The numbers on the badges of the home screen: presents and achievements that are waiting for the player.
class BadgeCounts : public engine::Tracked {
 public:
  explicit BadgeCounts(SessionContext& session) : session_(session) {}

  std::int32_t presentBox() const { return presentBox_; }
  std::int32_t achievementUnlock() const { return achievementUnlock_; }
  std::int32_t limitedAchievementUnlock() const { return limitedAchievementUnlock_; }

  void Reflect(const std::optional<network::records::BadgeCountResult>& badge);
  void Fetch(std::function<void()> onSuccess);  // requests the counts from the server

 private:
  SessionContext& session_;
  ReplyOrder order_;
  std::int32_t presentBox_ = 0, achievementUnlock_ = 0, limitedAchievementUnlock_ = 0;
};

}  // namespace state
