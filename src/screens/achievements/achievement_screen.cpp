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

void Log(const AchievementList& asked, const network::records::Achievements::ReceiveRewardResponse& reply) {
  for (const AchievementWork& goal : asked) {
    const auto now = std::ranges::find(reply.unlockStatuses, goal.row->id, &Status::achievementUnlockId);
    if (now != reply.unlockStatuses.end() && now->rewardReceived)
      app::Analytics::LogUnlockAchievement(std::to_string(goal.row->id));
  }
  const int earned = reply.walkStone ? reply.walkStone->earned : 0;
  if (earned > 0) app::Analytics::LogEarnVirtualCurrency(app::Analytics::EarnType::Achievement, earned);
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
  const int category = FirstToCollect().value_or(0);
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

AchievementList AchievementScreen::Receivable(int category) const {
  AchievementList list = ListAchievements(game.tables, *statuses_, category);
  std::erase_if(list, [](const AchievementWork& goal) { return !goal.canReceive(); });
  return list;
}

std::optional<int> AchievementScreen::FirstToCollect() const {
  for (int category = 0; category < masterdata::kAchievementCategories; ++category) {
    if (!Receivable(category).empty()) return category;
  }
  return std::nullopt;
}

void AchievementScreen::OnClickGet(const AchievementWork& goal) {
  if (!goal.canReceive()) return;
  const auto request = Request({.done = "LOG_LATE_REWARD"});
  std::make_shared<MyUnlockStatusesReceive>()->Post(
      goal.status.id, OnReceived(request, {goal}, [this](const auto& rewards) { ShowRewards(rewards); }));
}

void AchievementScreen::OnClickGetAll() {
  if (FirstToCollect()) return CollectAll({});
  ui::MessageBox::Show(ClientText("ERROR_QUEST_REWARD_RECEIVE_NONE"), ClientText("SYSTEM_DIALOG_INFORMATION"),
                       ui::MessageBox::kWarning);
}

// Collects the rewards of all categories. The server gives those of one category per request, and a collected
// goal may unlock another one that is already reached: so this repeats until nothing is left.
void AchievementScreen::CollectAll(const state::RewardWork::List& rewards) {
  const auto category = FirstToCollect();
  if (!category) return ShowRewards(rewards);
  const auto request = Request({.done = "LOG_LATE_REWARD"});
  std::make_shared<MyUnlockStatusesReceiveAll>()->Post(
      *category, OnReceived(request, Receivable(*category), [this, rewards](const auto& more) {
        state::RewardWork::List all = rewards;
        std::ranges::copy(more, std::back_inserter(all));
        if (more.empty()) return ShowRewards(all);
        CollectAll(all);
      }));
}

std::function<void(const AchievementScreen::Reply&)> AchievementScreen::OnReceived(
    const ui::RequestLock& request, const AchievementList& asked,
    std::function<void(const state::RewardWork::List& rewards)> then) {
  const auto reflect = [&work = game.work, statuses = statuses_, asked](const Reply& reply) {
    work.badges().Reflect(reply.badge);
    work.wallet().ReflectWalkStone(reply.walkStone);
    *statuses = reply.unlockStatuses;
    Log(asked, reply);
  };
  return request.Answer(reflect, [this, asked, then = std::move(then)](const Reply& reply) {
    then(ReceivedRewards(game.tables, asked, reply.unlockStatuses));
  });
}

void AchievementScreen::ShowRewards(const state::RewardWork::List& rewards) {
  ui::RewardReceiveDialog::Show(state::RewardWork::Merge(rewards), ClientText("ACHIEVEMENT_RECEIVE_TITLE"),
                                ClientText("ACHIEVEMENT_RECEIVE_MULTIPLE_MESSAGE"), nullptr);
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
