#include "state/game/session/badge_counts.h"

#include "framework/objects/call.h"
#include "network/services/inbox.h"

namespace state {

void BadgeCounts::Reflect(const std::optional<network::records::BadgeCountResult>& badge) {
  if (!session_.isEnabled) return;
  bool& request = session_.outdated.badgeCount;
  if (!badge) {
    request = true;
    return;
  }
  order_.Check(session_.outdated, &Outdated::badgeCount);
  presentBox_ = badge->presentBox.value_or(presentBox_);
  achievementUnlock_ = badge->achievementUnlock.value_or(achievementUnlock_);
  limitedAchievementUnlock_ = badge->limitedAchievementUnlock.value_or(limitedAchievementUnlock_);
}

void BadgeCounts::Fetch(std::function<void()> onSuccess) {
  using network::services::MyBadge;
  std::make_shared<MyBadge>()->BadgeCountGet(
      MyBadge::Filter::All,
      framework::WhileAlive(
          *this, [this, onSuccess = std::move(onSuccess)](const network::records::BadgeCountResult& badge) {
            Reflect(badge);
            framework::Call(onSuccess);
          }));
}

}  // namespace state
