#include "state/game/session/badge_counts.h"

#include "framework/objects/call.h"
#include "network/services/inbox.h"

namespace state {

void BadgeCounts::Reflect(const std::optional<network::records::BadgeCountResult>& badge) {
  if (!m_Session.isEnabled) return;
  bool& request = m_Session.updateRequest.badgeCount;
  if (!badge) {
    request = true;
    return;
  }
  m_Order.Check(m_Session.updateRequest, &UpdateRequest::badgeCount);
  m_PresentBox = badge->presentBox.value_or(m_PresentBox);
  m_AchievementUnlock = badge->achievementUnlock.value_or(m_AchievementUnlock);
  m_LimitedAchievementUnlock = badge->limitedAchievementUnlock.value_or(m_LimitedAchievementUnlock);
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
