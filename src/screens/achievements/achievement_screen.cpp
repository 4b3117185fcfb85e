#include "screens/achievements/achievement_screen.h"

#include "app/analytics/analytics.h"
#include "network/services/achievements.h"
#include "screens/destinations/achievement.h"
#include "screens/kit/screen_template.h"
#include "state/game/game.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/reward_receive_dialog.h"
#include "ui/text/localize.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace network::services;
using ui::ClientText;

namespace {

constexpr int kEvents = static_cast<int>(masterdata::AchievementUnlockCategory::Event);

using Reply = network::records::Achievements::ReceiveRewardResponse;
using Rewards = state::RewardWork::List;

void Log(const AchievementList& asked, const Reply& reply) {
  for (const AchievementWork& goal : asked) {
    const auto now = std::ranges::find(reply.unlockStatuses, goal.row->id, &Status::achievementUnlockId);
    if (now != reply.unlockStatuses.end() && now->rewardReceived)
      app::Analytics::LogUnlockAchievement(std::to_string(goal.row->id));
  }
  const int earned = reply.walkStone ? reply.walkStone->earned : 0;
  if (earned > 0) app::Analytics::LogEarnVirtualCurrency(app::Analytics::EarnType::Achievement, earned);
}

// Updates the game's state after an answer, and returns the rewards that it has brought for the goals in
// `asked`.
Rewards TakeRewards(const state::Game& game, Statuses& statuses, const AchievementList& asked,
                    const Reply& reply) {
  game.work.badges().Reflect(reply.badge);
  game.work.wallet().ReflectWalkStone(reply.walkStone);
  statuses = reply.unlockStatuses;
  Log(asked, reply);
  return ReceivedRewards(game.tables, asked, statuses);
}

// Returns the goals with a reward to collect, of the first category that has any.
AchievementList FirstToCollect(const masterdata::Database& tables, const Statuses& statuses) {
  AchievementList goals;
  for (int category = 0; category < masterdata::kAchievementCategories && goals.empty(); ++category) {
    goals = ListAchievements(tables, statuses, category);
    std::erase_if(goals, [](const AchievementWork& goal) { return !goal.canReceive(); });
  }
  return goals;
}

// Collects the rewards of all categories, even if the player leaves the screen meanwhile. The server gives
// those of one category per request, and a collected goal may unlock another one that is already reached: so
// this repeats until nothing is left.
void CollectAll(const state::Game& game, const std::shared_ptr<Statuses>& statuses,
                const std::shared_ptr<network::Wait>& wait, const Rewards& before,
                const std::function<void(const Rewards& rewards)>& then) {
  const AchievementList asked = FirstToCollect(game.tables, *statuses);
  if (asked.empty()) return then(before);
  const network::Wait::Scope scope(wait);
  std::make_shared<MyUnlockStatusesReceiveAll>()->Post(
      asked[0].row->category, [&game, statuses, wait, before, then, asked](const Reply& reply) {
        const Rewards more = TakeRewards(game, *statuses, asked, reply);
        if (more.empty()) return then(before);
        Rewards all = before;
        std::ranges::copy(more, std::back_inserter(all));
        CollectAll(game, statuses, wait, all, then);
      });
}

void ShowRewards(const Rewards& rewards) {
  ui::RewardReceiveDialog::Show(state::RewardWork::Merge(rewards), ClientText("ACHIEVEMENT_RECEIVE_TITLE"),
                                ClientText("ACHIEVEMENT_RECEIVE_MULTIPLE_MESSAGE"), nullptr);
}

}  // namespace

void AchievementScreen::Bootstrap(std::any&, bool) { Renew(); }

void AchievementScreen::Renew() {
  std::make_shared<MyUnlockStatuses>()->Get(framework::WhileAlive(*this, [this](const Statuses& statuses) {
    *statuses_ = statuses;
    if (std::exchange(isLoaded_, true)) ChangeCategory(category_);
  }));
}

void AchievementScreen::SetUp() {
  const AchievementList waiting = FirstToCollect(game.tables, *statuses_);
  const int category = waiting.empty() ? 0 : waiting[0].row->category;
  ChangeCategory(category);
  m_Page->Setup(category, [this](int chosen) { ChangeCategory(chosen); });
}

void AchievementScreen::ShowState() {
  UpdateList();
  m_Page->m_List->SetCount(static_cast<int>(goals_.size()));
}

// ---- The list

void AchievementScreen::ChangeCategory(int category) {
  category_ = category;
  doneBefore_.clear();
  for (const Status& status : *statuses_) {
    if (status.rewardReceived) doneBefore_.insert(status.achievementUnlockId);
  }
  m_Page->ShowBanner(category == kEvents);
  UpdateList();
  m_Page->m_List->m_EmptyMessage->SetText(EmptyText(game.tables, category));
  m_Page->Show(static_cast<int>(goals_.size()), [this](ProgressRow& row, int index) {
    const AchievementWork& goal = goals_[index];
    const auto tell = [this, goal] {
      ui::SoundSetting::PlaySound(ui::SoundSetting::Type::Decide);
      ui::RewardReceiveDialog::ShowDetail(goal.rewards(game.tables), ClientText("RAID_REWARD_DETAIL_TITLE"));
    };
    row.Setup(goal.GetProgress(), tell, [this, goal] { OnClickGet(goal); });
  });
}

void AchievementScreen::UpdateList() {
  int waiting = 0;
  for (int category = 0; category < masterdata::kAchievementCategories; ++category) {
    const int count = CountReceivable(ListAchievements(game.tables, *statuses_, category));
    m_Page->SetBadge(category, count);
    waiting += count;
  }
  goals_ = ListAchievements(game.tables, *statuses_, category_);
  std::ranges::sort(goals_, {}, [this](const AchievementWork& goal) {
    return std::pair(doneBefore_.contains(goal.row->id), goal.row->id);
  });
  m_Page->m_Button->SetInteractable(waiting > 0);
}

// ---- Rewards

void AchievementScreen::OnClickGet(const AchievementWork& goal) {
  if (!goal.canReceive()) return;
  const auto request = Request({.done = "LOG_LATE_REWARD"});
  std::make_shared<MyUnlockStatusesReceive>()->Post(
      goal.status.id, [&game = game, statuses = statuses_, goal, then = request.Answer(ShowRewards)](
                          const Reply& reply) { then(TakeRewards(game, *statuses, {goal}, reply)); });
}

void AchievementScreen::OnClickGetAll() {
  if (!FirstToCollect(game.tables, *statuses_).empty()) {
    const auto request = Request({.done = "LOG_LATE_REWARD"});
    return CollectAll(game, statuses_, network::Wait::Scope::Current(), {}, request.Answer(ShowRewards));
  }
  ui::MessageBox::Show(ClientText("ERROR_QUEST_REWARD_RECEIVE_NONE"), ClientText("SYSTEM_DIALOG_INFORMATION"),
                       ui::MessageBox::kWarning);
}

void AddAchievementScreen(state::Game& game, const field::Map& map) {
  AddScreen<AchievementScreen>(
      game, map, {.name = Achievement::kName, .showsField = true},
      {.titleId = "ACHIEVEMENT_TITLE", .help = app::HelpDesk::Placement::Achievement},
      [](AchievementScreen& screen, engine::Object& room) {
        screen.m_Page =
            AddProgressPage(room, screen.game.tables,
                            {.tabTextIds = {"ACHIEVEMENT_TAB_0", "ACHIEVEMENT_TAB_1", "ACHIEVEMENT_TAB_2",
                                            "ACHIEVEMENT_TAB_3", "ACHIEVEMENT_TAB_4", "ACHIEVEMENT_TAB_5"},
                             .placement = "achievement",
                             .buttonStyle = ui::theme::ButtonStyle::Primary});
        screen.m_Page->m_TextButton->object().Add<ui::Localize>("ACHIEVEMENT_GET_ALL");
        screen.m_Page->m_Button->onClick.AddFixed([&screen] { screen.OnClickGetAll(); });
      });
}

}  // namespace screens
