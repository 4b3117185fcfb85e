#include "screens/achievements/achievement_list.h"

#include <algorithm>

#include "framework/clock/time_manager.h"
#include "framework/text/numbers.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/players.h"
#include "masterdata/tables/system.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/date_words.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace screens {

using ui::ClientText;
using ui::DateWords;
using ui::TextTag::ReplaceValue;
using ui::theme::Icon;

namespace {

// Returns the icon for an id of the master data: one for each counter, and one for events.
Icon IconOf(int iconId) {
  using enum masterdata::AchievementType;
  constexpr int kFirst = 1, kEvent = 30;
  if (iconId == kEvent) return Icon::Gift;
  switch (static_cast<masterdata::AchievementType>(iconId - kFirst)) {
    case PlayerRank:
      return Icon::Star;
    case CheckInSpotCount:
      return Icon::Place;
    case StampRallyCount:
      return Icon::Stamp;
    case BlockPercent100Count:
      return Icon::Compass;
    case BlockAreaTotal:
      return Icon::Here;
    case MoveDistanceTotal:
      return Icon::Walk;
    case LoginCount:
      return Icon::Heart;
    case WowCount:
    case AutoPaintTotal:
    case PaintReservedCount:
      return Icon::Shop;
    case BackgroundPaint:
      return Icon::Clock;
    case PostNoteCount:
      return Icon::Note;
    default:
      return Icon::Brush;
  }
}

}  // namespace

std::int64_t AchievementWork::value() const {
  return status.achievement ? framework::ReadNumber<std::int64_t>(status.achievement->value, 0) : 0;
}

std::int32_t AchievementWork::walkStones() const {
  constexpr auto kWalkStone = static_cast<std::int8_t>(masterdata::AchievementUnlockRewardType::WalkStone);
  std::int32_t sum = 0;
  for (const auto& [type, count] : {std::pair(row->reward1Type, row->reward1Count),
                                    {row->reward2Type, row->reward2Count},
                                    {row->reward3Type, row->reward3Count}}) {
    if (type == kWalkStone) sum += count;
  }
  return sum;
}

state::RewardWork::List AchievementWork::rewards(const masterdata::Database& tables) const {
  using state::RewardWork;
  RewardWork::List rewards;
  if (const int stones = walkStones(); stones > 0)
    rewards.push_back(std::make_shared<RewardWork>(state::QuestIconKind::WalkStone, 0, stones));
  for (const auto& badge : tables.GetAppealData()) {
    if (badge->id == appealId()) rewards.push_back(std::make_shared<RewardWork>(*badge));
  }
  return rewards;
}

std::string AchievementWork::GetProgressText() const {
  if (isReceived()) {
    // The value of a goal no longer changes once the goal is reached, so that its last update is the date to
    // show. If the server doesn't know it, the date of the reward is shown.
    const std::int32_t received = *status.rewardReceived,
                       achieved = status.achievement ? status.achievement->updated : 0;
    const bool isKnown = achieved > 0 && achieved <= received;
    return ReplaceValue(ClientText(isKnown ? "ACHIEVEMENT_CLEAR_TIME" : "ACHIEVEMENT_RECEIVE_TIME"),
                        DateWords("DATE_TIME", isKnown ? achieved : received));
  }
  const auto done = static_cast<double>(std::min(value(), row->unlockValue));
  const std::string number = row->unitConvertRate == 1
                                 ? framework::GroupDigits(done)
                                 : framework::GroupDigits(done * row->unitConvertRate, 1);
  return ReplaceValue(ClientText("ACHIEVEMENT_PROGLESS"), number,
                      ClientText("ACHIEVEMENT_PROGLESS_UNIT_" + std::to_string(row->type)));
}

std::string AchievementWork::GetPeriodText() const {
  if (row->end == 0) return "";
  if (row->end < framework::TimeManager::instance()->GetUnixTime()) return ClientText("ACHIEVEMENT_OVER");
  return ReplaceValue(ClientText("ACHIEVEMENT_PERIOD_TIME"), DateWords("DATE_DAY", row->end),
                      DateWords("NOTE_TIME", row->end));
}

Progress AchievementWork::GetProgress() const {
  Progress progress{.icon = IconOf(row->iconId),
                    .title = ui::LocalizeManager::instance()->GetServerText(row->textId),
                    .detail = GetProgressText(),
                    .count = "",
                    .rate = -1,
                    .isDone = isReceived(),
                    .hasAppeal = appealId() > 0};
  if (isReceived()) return progress;
  if (const std::string period = GetPeriodText(); !period.empty()) {
    progress.detail = ReplaceValue(ClientText("ACHIEVEMENT_WITH_PERIOD"), progress.detail, period);
  }
  progress.rate = IsAchieved() ? 1 : static_cast<float>(value()) / static_cast<float>(row->unlockValue);
  const std::int64_t percent = IsAchieved() ? 100 : value() * 100 / row->unlockValue;  // 100 only if done
  progress.count = ReplaceValue(ClientText("ACHIEVEMENT_BAR_PROGLESS"), std::to_string(percent));
  progress.reward = {.walkStones = walkStones(), .canReceive = IsAchieved()};
  return progress;
}

AchievementList ListAchievements(const masterdata::Database& tables, const Statuses& statuses, int category) {
  const auto& rows = tables.GetAchievementUnlockData(category);
  AchievementList list;
  for (const Status& status : statuses) {
    const auto row = std::ranges::find(rows, status.achievementUnlockId, [](const auto& r) { return r->id; });
    if (row != rows.end()) list.push_back({*row, status});
  }
  return list;
}

std::string EmptyText(const masterdata::Database& tables, int category) {
  std::int64_t next = 0;
  for (const auto& row : tables.GetAchievementUnlockData(category)) {
    const bool isAhead = row->start > framework::TimeManager::instance()->GetUnixTime();
    if (isAhead && (next == 0 || row->start < next)) next = row->start;
  }
  if (next != 0) return ReplaceValue(ClientText("ACHIEVEMENT_NEXT_EVENT"), DateWords("DATE_DAY", next));
  const auto rank = tables.playerRankDictionary().First([](const auto& row) { return row.wow; });
  const bool isLocked = category == static_cast<int>(masterdata::AchievementUnlockCategory::Shop) && rank;
  return isLocked ? ReplaceValue(ClientText("ACHIEVEMENT_EXTRAS_LOCKED"), std::to_string(rank->rank))
                  : ClientText("ACHIEVEMENT_EMPTY");
}

int CountReceivable(const AchievementList& list) {
  return static_cast<int>(std::ranges::count_if(list, &AchievementWork::canReceive));
}

state::RewardWork::List ReceivedRewards(const masterdata::Database& tables, const AchievementList& before,
                                        const Statuses& now) {
  state::RewardWork::List rewards;
  for (const AchievementWork& goal : before) {
    const auto status = std::ranges::find(now, goal.status.achievementUnlockId, &Status::achievementUnlockId);
    if (!goal.canReceive() || status == now.end() || !status->rewardReceived) continue;
    std::ranges::copy(goal.rewards(tables), std::back_inserter(rewards));
  }
  return rewards;
}

}  // namespace screens
