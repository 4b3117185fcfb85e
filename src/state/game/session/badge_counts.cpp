#include "state/game/session/badge_counts.h"

#include "network/request/shared_records.h"

namespace state {

void BadgeCounts::Reflect(const std::optional<network::records::BadgeCountResult>& badge) {
  if (!m_Session.isEnabled) return;
  bool& request = m_Session.updateRequest.badgeCount;
  if (!badge) {
    request = true;
    return;
  }
  m_Order.Check(request);
  m_PresentBox = badge->presentBox.value_or(m_PresentBox);
  m_AchievementUnlock = badge->achievementUnlock.value_or(m_AchievementUnlock);
  m_LimitedAchievementUnlock = badge->limitedAchievementUnlock.value_or(m_LimitedAchievementUnlock);
}

}  // namespace state
