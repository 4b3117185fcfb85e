#include "screens/achievements/achievement_screen.h"

#include "app/analytics/analytics.h"
#include "network/services/achievements.h"
#include "screens/kit/screen_template.h"
#include "state/game/game.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/reward_receive_dialog.h"
#include "ui/text/localize.h"

namespace screens {

using namespace network::services;
using ui::ClientText;

namespace {

constexpr int kEvents = static_cast<int>(masterdata::AchievementUnlockCategory::Event);

// What the game learns from a reply. `asked`: the goals whose rewards it brings.
auto Reflect(const state::GameWork& work, std::vector<std::int32_t> asked) {
  return [&work, asked = std::move(asked)](const auto& reply) {
    work.badges().Reflect(reply.badge);
    work.wallet().ReflectWalkStone(reply.walkStone);
    for (const Status& status : reply.unlockStatuses) {
      const bool isNew =
          status.rewardReceived && std::ranges::find(asked, status.achievementUnlockId) != asked.end();
      if (isNew) app::Analytics::LogUnlockAchievement(std::to_string(status.achievementUnlockId));
    }
    const int earned = reply.walkStone ? reply.walkStone->earned : 0;
    if (earned > 0) app::Analytics::LogEarnVirtualCurrency(app::Analytics::EarnType::Achievement, earned);
  };
}

}  // namespace

void AchievementScreen::Bootstrap(const framework::Parameters&, bool) {
  std::make_shared<MyUnlockStatuses>()->Get(framework::WhileAlive(*this, [this](const Statuses& statuses) {
    m_Statuses = statuses;
    m_IsLoaded = true;
  }));
}

void AchievementScreen::SetUp() {
  ChangeCategory(0);
  m_Page->Setup(0, [this](int category) { ChangeCategory(category); });
}

// ---- The list

void AchievementScreen::ChangeCategory(int category) {
  m_Category = category;
  m_DoneBefore.clear();
  for (const Status& status : m_Statuses) {
    if (status.rewardReceived) m_DoneBefore.insert(status.achievementUnlockId);
  }
  m_Page->ShowBanner(category == kEvents);
  UpdateList();
  m_Page->m_List->m_EmptyMessage->SetText(EmptyText(m_Game.tables, category));
  m_Page->Show(static_cast<int>(m_List.size()), [this](ProgressRow& row, int index) {
    const AchievementWork& work = m_List[index];
    row.Setup(work.GetProgress(), [this, work] { OnClickGet(work); });
  });
}

void AchievementScreen::UpdateList() {
  for (int category = 0; category < masterdata::kAchievementCategories; ++category) {
    m_Page->SetBadge(category, CountReceivable(ListAchievements(m_Game.tables, m_Statuses, category)));
  }
  m_List = ListAchievements(m_Game.tables, m_Statuses, m_Category);
  std::ranges::sort(m_List, {}, [this](const AchievementWork& work) {
    return std::pair(m_DoneBefore.contains(work.row->id), work.row->id);
  });
  m_Page->m_Button->SetInteractable(!m_List.empty());
}

// ---- Rewards

void AchievementScreen::OnClickGet(const AchievementWork& work) {
  if (!work.canReceive()) return;
  const auto request = Request();
  std::make_shared<MyUnlockStatusesReceive>()->Post(
      work.status.id, request.Answer(Reflect(m_Game.work, {work.row->id}),
                                     [this](const Reply& reply) { OnReceived(reply); }));
}

void AchievementScreen::OnClickGetAll() {
  std::vector<std::int32_t> asked;
  for (const AchievementWork& work : m_List) {
    if (work.canReceive()) asked.push_back(work.row->id);
  }
  if (asked.empty()) {
    ui::MessageBox::Show(ClientText("ERROR_QUEST_REWARD_RECEIVE_NONE"),
                         ClientText("SYSTEM_DIALOG_INFORMATION"), ui::MessageBox::WARNING_PARAMETER);
    return;
  }
  const auto request = Request();
  std::make_shared<MyUnlockStatusesReceiveAll>()->Post(
      m_Category, request.Answer(Reflect(m_Game.work, std::move(asked)),
                                 [this](const Reply& reply) { OnReceived(reply); }));
}

void AchievementScreen::OnReceived(const Reply& reply) {
  const auto rewards = ReceivedRewards(m_Game.tables, m_List, reply.unlockStatuses);
  m_Statuses = reply.unlockStatuses;
  UpdateList();
  m_Page->m_List->SetCount(static_cast<int>(m_List.size()));
  ui::RewardReceiveDialog::Show(state::RewardWork::Merge(rewards), ClientText("ACHIEVEMENT_RECEIVE_TITLE"),
                                ClientText("ACHIEVEMENT_RECEIVE_MULTIPLE_MESSAGE"), nullptr);
}

void AddAchievementScreen(state::Game& game) {
  AddScreen<AchievementScreen>(
      game, {.name = "Achievement", .showsField = true},
      {.titleId = "ACHIEVEMENT_TITLE", .help = app::HelpDesk::Placement::Achievement},
      [](AchievementScreen& screen, engine::Object& room) {
        screen.m_Page =
            AddProgressPage(room, screen.m_Game.tables,
                            {.tabTextIds = {"ACHIEVEMENT_TAB_0", "ACHIEVEMENT_TAB_1", "ACHIEVEMENT_TAB_2",
                                            "ACHIEVEMENT_TAB_3", "ACHIEVEMENT_TAB_4", "ACHIEVEMENT_TAB_5"},
                             .placement = "achievement",
                             .buttonStyle = ui::theme::ButtonStyle::Primary});
        screen.m_Page->m_TextButton->object().Add<ui::Localize>("ACHIEVEMENT_GET_ALL");
        screen.m_Page->m_Button->onClick.AddFixed([&screen] { screen.OnClickGetAll(); });
      });
}

}  // namespace screens
