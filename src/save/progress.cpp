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

std::span<const Row<Progress>> Progress::Rows() {
  using P = Progress;
  static const Row<Progress> rows[] = {
      {"WARNED_PERMISSIOIN_CAMERA", &P::isWarnedPermissionCamera},
      {"WARNED_PERMISSIOIN_GPS", &P::isWarnedPermissionGPS},
      {"WARNED_PERMISSIOIN_STORAGE", &P::isWarnedPermissionStorage},
      {"PROGRESS_PLAYER_ID", &P::playerId_},
      {"FIELD_MESSAGE_RANK", &P::playerRank_},
      {"CELEBRATED_RANK", &P::celebratedRank_},
      {"MESSAGE_HISTORY_LIST", &P::messageHistory_, 0, "historyList"},
      {"TUTORIAL_KIND", &P::tutorialKind_},
      {"TUTORIAL_REQUEST_LIST", &P::tutorialRequests_, 0, "requestList"},
      {"VISIT_WALK_STONE_SHOP_TIME", &P::visitWalkStoneShopTime},
      {"VISIT_CONVENIENT_FUNCTION_TIME", &P::visitConvenientFunctionTime},
      {"VISIT_WALK_STONE_SHOP_LIST", &P::seenWalkStones_, 0, "historyList"},
      {"VISIT_CONVENIENT_FUNCTION_LIST", &P::seenConvenientFunctions_, 0, "historyList"},
      {"LAST_LOGIN_DATE_TIME", &P::lastLoginDateTime},
      {"UNSEEN_BOXES", &P::unseenBoxes},
      {"DAY_BEGIN", &P::dayBegin},
  };
  return rows;
}
template class Kept<Progress>;

void Progress::Load() {
  Kept::Load();
  std::sort(tutorialRequests_.begin(), tutorialRequests_.end());
}

void Progress::BelongTo(const std::string& playerId) {
  if (playerId == playerId_) return;
  if (!playerId_.empty()) Clear();
  playerId_ = playerId;
  Save();
}

void Progress::SetPlayerRank(std::int32_t value) {
  if (value == playerRank_) return;
  playerRank_ = value;
  Save();
}

std::optional<std::int32_t> Progress::celebratedRank() const {
  return celebratedRank_ < 0 ? std::nullopt : std::optional(celebratedRank_);
}

void Progress::SetCelebratedRank(std::int32_t value) {
  if (value == celebratedRank_) return;
  celebratedRank_ = value;
  Save();
}

bool Progress::CheckMessageHistory(std::int32_t messageId) const {
  return Contains(messageHistory_, messageId);
}

void Progress::SetMessageHistory(std::int32_t messageId) {
  if (Contains(messageHistory_, messageId)) return;
  messageHistory_.push_back(messageId);
  Save();
}

bool Progress::QueueTutorial(std::int32_t requestKind) {
  if (requestKind == tutorialKind_ || Contains(tutorialRequests_, requestKind)) return false;
  tutorialRequests_.push_back(requestKind);
  std::sort(tutorialRequests_.begin(), tutorialRequests_.end());
  return true;
}

void Progress::AddTutorialRequest(std::int32_t requestKind) {
  if (QueueTutorial(requestKind)) Save();
}

std::int32_t Progress::TakeTutorialRequest() {
  if (tutorialRequests_.empty()) return 0;
  const std::int32_t first = tutorialRequests_.front();
  tutorialRequests_.erase(tutorialRequests_.begin());
  return first;
}

bool Progress::RequestTutorial(std::int32_t requestKind) {
  const bool added = requestKind != 0 && QueueTutorial(requestKind);
  const bool starts = tutorialKind_ == 0 && (tutorialKind_ = TakeTutorialRequest()) != 0;
  if (added || starts) Save();
  return starts;
}

void Progress::EndTutorial() {
  if (tutorialKind_ == 0) return;
  tutorialKind_ = 0;
  Save();
}

bool Progress::HasNewWalkStones(const Ids& products) const { return !ContainsAll(seenWalkStones_, products); }

bool Progress::HasNewConvenientFunctions(const Ids& products) const {
  return !ContainsAll(seenConvenientFunctions_, products);
}

void Progress::SetSeen(Ids& stored, const Ids& products) {
  if (stored.size() == products.size() && ContainsAll(stored, products)) return;
  stored = products;
  Save();
}

bool Progress::ExistBadge(std::int32_t lastVisit) {
  const auto since = engine::Ref<TimeManager>(TimeManager::instance())->GetDateTime() -
                     TimeManager::UnixTimeToDate(lastVisit);
  return since >= std::chrono::days(kDayOfBadges);
}

void Progress::DeleteBadge(std::int32_t& lastVisit) {
  if (!ExistBadge(lastVisit)) return;
  lastVisit = TimeManager::instance()->GetUnixTime();
  Save();
}

}  // namespace save
