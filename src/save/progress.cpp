#include "save/progress.h"

#include <algorithm>

#include "save/kept_rows.h"

namespace save {
namespace {

using framework::TimeManager;

bool Contains(const Ids& list, std::int32_t id) {
  return std::find(list.begin(), list.end(), id) != list.end();
}

bool ContainsAll(const Ids& list, const Ids& ids) {
  return std::all_of(ids.begin(), ids.end(), [&](std::int32_t id) { return Contains(list, id); });
}

}  // namespace

const std::vector<Row<Progress>>& Progress::Rows() {
  using P = Progress;
  static const std::vector<Row<Progress>> rows = {
      {"WARNED_PERMISSIOIN_CAMERA", &P::isWarnedPermissionCamera},
      {"WARNED_PERMISSIOIN_GPS", &P::isWarnedPermissionGPS},
      {"WARNED_PERMISSIOIN_STORAGE", &P::isWarnedPermissionStorage},
      {"PROGRESS_PLAYER_ID", &P::m_PlayerId},
      {"FIELD_MESSAGE_RANK", &P::m_PlayerRank},
      {"CELEBRATED_RANK", &P::m_CelebratedRank},
      {"MESSAGE_HISTORY_LIST", &P::m_MessageHistory, 0, "historyList"},
      {"TUTORIAL_KIND", &P::m_TutorialKind},
      {"TUTORIAL_REQUEST_LIST", &P::m_TutorialRequests, 0, "requestList"},
      {"VISIT_WALK_STONE_SHOP_TIME", &P::visitWalkStoneShopTime},
      {"VISIT_CONVENIENT_FUNCTION_TIME", &P::visitConvenientFunctionTime},
      {"VISIT_WALK_STONE_SHOP_LIST", &P::m_WalkStoneShopSaleList, 0, "historyList"},
      {"VISIT_CONVENIENT_FUNCTION_LIST", &P::m_ConvenientFunctionSaleList, 0, "historyList"},
      {"LAST_LOGIN_DATE_TIME", &P::lastLoginDateTime},
      {"UNSEEN_BOXES", &P::unseenBoxes},
      {"DAY_BEGIN", &P::dayBegin},
  };
  return rows;
}
template class Kept<Progress>;

void Progress::Load() {
  Kept::Load();
  std::sort(m_TutorialRequests.begin(), m_TutorialRequests.end());
}

void Progress::BelongTo(const std::string& playerId) {
  if (playerId == m_PlayerId) return;
  if (!m_PlayerId.empty()) Clear();
  m_PlayerId = playerId;
  Save();
}

void Progress::SetPlayerRank(std::int32_t value) {
  if (value == m_PlayerRank) return;
  m_PlayerRank = value;
  Save();
}

std::optional<std::int32_t> Progress::celebratedRank() const {
  return m_CelebratedRank < 0 ? std::nullopt : std::optional(m_CelebratedRank);
}

void Progress::SetCelebratedRank(std::int32_t value) {
  if (value == m_CelebratedRank) return;
  m_CelebratedRank = value;
  Save();
}

bool Progress::CheckMessageHistory(std::int32_t messageId) const {
  return Contains(m_MessageHistory, messageId);
}

void Progress::SetMessageHistory(std::int32_t messageId) {
  if (Contains(m_MessageHistory, messageId)) return;
  m_MessageHistory.push_back(messageId);
  Save();
}

bool Progress::QueueTutorial(std::int32_t requestKind) {
  if (Contains(m_TutorialRequests, requestKind)) return false;
  m_TutorialRequests.push_back(requestKind);
  std::sort(m_TutorialRequests.begin(), m_TutorialRequests.end());
  return true;
}

void Progress::AddTutorialRequest(std::int32_t requestKind) {
  if (QueueTutorial(requestKind)) Save();
}

std::int32_t Progress::GetTutorialRequest() {
  if (m_TutorialRequests.empty()) return 0;
  const std::int32_t first = m_TutorialRequests.front();
  m_TutorialRequests.erase(m_TutorialRequests.begin());
  return first;
}

bool Progress::RequestTutorial(std::int32_t requestKind) {
  if (m_TutorialKind != 0 && requestKind == m_TutorialKind) return false;
  const bool added = requestKind != 0 && QueueTutorial(requestKind);
  const bool starts = m_TutorialKind == 0 && (m_TutorialKind = GetTutorialRequest()) != 0;
  if (added || starts) Save();
  return starts;
}

void Progress::EndTutorial() {
  if (m_TutorialKind == 0) return;
  m_TutorialKind = 0;
  Save();
}

bool Progress::CheckWalkStoneShopSaleList(const Ids& products) const {
  return !ContainsAll(m_WalkStoneShopSaleList, products);
}

bool Progress::CheckConvenientFunctionSaleList(const Ids& products) const {
  return !ContainsAll(m_ConvenientFunctionSaleList, products);
}

void Progress::SetSaleList(Ids& stored, const Ids& products) {
  if (stored.size() == products.size() && ContainsAll(stored, products)) return;
  stored = products;
  Save();
}

bool Progress::ExistBadge(std::int32_t lastVisit) {
  const auto since = engine::Ref<TimeManager>(TimeManager::instance())->GetDateTime() -
                     TimeManager::UnixTimeToDate(lastVisit);
  return since >= std::chrono::days(DAY_TO_SHOW_BADGE_PURCHASE_MENU);
}

void Progress::DeleteBadge(std::int32_t& lastVisit) {
  if (!ExistBadge(lastVisit)) return;
  lastVisit = TimeManager::instance()->GetUnixTime();
  Save();
}

}  // namespace save
