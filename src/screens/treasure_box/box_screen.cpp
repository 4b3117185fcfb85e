#include "screens/treasure_box/box_screen.h"

#include <fmt/format.h>

#include <algorithm>

#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "state/game/game_work.h"
#include "state/game/session/bag.h"
#include "ui/dialogs/client_text.h"
#include "ui/items/item_detail.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/logs/information_log_manager.h"

namespace screens {

using engine::Seconds;
using engine::Steps;
using engine::Until;
using state::QuestIconKind;
using state::RewardWork;
using ui::GamePicture;

// ---- What there is in the box

void BoxScreen::Bootstrap(const framework::Parameters& parameters, bool) {
  if (const auto* announce = Find<state::CriterionBoxRewardAnnounce>(parameters, "CriterionReward"))
    Take(*announce);
  if (const auto* place = Find<network::records::Block::Random>(parameters, "Result")) m_Place = *place;
}

// Things that the master data doesn't know can't be shown.
void BoxScreen::Take(const state::CriterionBoxRewardAnnounce& announce) {
  m_BlockId = announce.uniqId;
  if (announce.freeWalkStoneCount > 0) {
    m_Rewards.push_back(
        std::make_shared<RewardWork>(QuestIconKind::WalkStone, 0, announce.freeWalkStoneCount));
  }
  for (const auto& item : announce.items) {
    const auto reward = std::make_shared<RewardWork>(m_Game.tables, item.id, item.count, item.isNew,
                                                     item.destroyedCount, item.isPresentBox);
    if (reward->itemWork() != nullptr) m_Rewards.push_back(reward);
  }
}

void BoxScreen::SetUp() {
  if (!m_Rewards.empty()) TellServer();
  m_Results->onClickIcon = [this](const auto& reward) {
    if (m_IsFinished) ui::ItemDetail::Show(reward);
  };
}

// While the box opens: that the player sees the new things now, and how much there is of all by now.
void BoxScreen::TellServer() const {
  std::vector<std::int32_t> seen;
  auto& wanted = m_Game.work.GetUpdateRequest();
  for (const auto& reward : m_Rewards) {
    wanted.walkStone |= reward->type() == QuestIconKind::WalkStone;
    if (reward->itemWork() != nullptr && reward->isNew()) seen.push_back(reward->kind());
  }
  const auto refresh = [&work = m_Game.work] { work.GetPlayerPackage(nullptr); };
  if (seen.empty()) return refresh();
  m_Game.work.bag().DropNew(seen, refresh);
}

// ---- Opening it

// What is earned by walking meanwhile is told on the map.
void BoxScreen::HoldGains(bool hold) {
  if (auto* gains = ui::AcquisitionLogManager::instance()) gains->object().SetActive(!hold);
}

void BoxScreen::Open() {
  Screen::Open();
  HoldGains(true);
  Run(Produce());
}

Steps BoxScreen::Produce() {
  constexpr float kInterval = .1f;  // between two things
  m_Stage->Begin();
  const Until isOpened{[this] { return m_Stage->isOpened(); }};
  const Until isPictureShown{[this] { return !m_PictureTween->isPlay() || m_Stage->isSkipped(); }};
  co_await isOpened;
  if (m_Place) {
    ShowPlace();
    ShowPicture(GamePicture::Kind::Block, fmt::format("BlockIcon_{}", m_Place->iconId));
    co_await isPictureShown;
  }
  m_Results->Begin(static_cast<int>(m_Rewards.size()));
  for (const auto& reward : m_Rewards) {
    const bool isCelebrated = reward->isNew() && !m_Stage->isSkipped();
    if (isCelebrated) {
      ShowPicture(GamePicture::Kind::ItemImage, reward->itemWork()->detailedTextureName);
      co_await isPictureShown;
    }
    m_Results->Add(reward, !m_Stage->isSkipped());
    if (!m_Stage->isSkipped()) {
      ui::SoundSetting::play("SE_TREASURE_CHEST_RESULT");
      co_await Seconds{kInterval};
    }
    if (!isCelebrated) continue;
    const auto isRead = std::make_shared<bool>(false);
    ui::ItemDetail::ShowNew(reward, [isRead] { *isRead = true; });
    const Until hasRead{[isRead] { return *isRead; }};
    co_await hasRead;
    m_Picture->object().SetActive(false);
  }
  Finish();
}

void BoxScreen::ShowPicture(GamePicture::Kind kind, const std::string& name) {
  m_Picture->object().SetActive(true);
  m_Picture->Show(kind, name);
  m_PictureTween->Begin();
}

// Its name leads from the country down to the block, between "|".
void BoxScreen::ShowPlace() {
  const std::size_t first = m_Place->name.find('|');
  m_TextName->SetText(m_Place->name.substr(0, first));
  std::string others = first == std::string::npos ? "" : m_Place->name.substr(first + 1);
  std::ranges::replace(others, '|', ' ');
  m_TextName2->SetText(others);
}

void BoxScreen::Finish() {
  if (m_Rewards.empty() && !m_Place) m_TextName->SetText(ui::ClientText("TREASURE_BOX_EMPTY"));
  if (auto* news = ui::InformationLogManager::instance()) news->AddLosses(m_Rewards);
  m_BackButton->SetActive(true);
  m_IsFinished = true;
}

// ---- Leaving

void BoxScreen::OnClickBack() {
  if (m_IsFinished) Back();
}

void BoxScreen::Close() {
  HoldGains(false);
  m_Stage->object().SetActive(false);
  if (auto* city = field::CityBlockManager::instance(); city != nullptr && !m_BlockId.empty())
    city->replies().ReleaseCriterionBoxRewardConnect(m_BlockId);
  Screen::Close();
}

}  // namespace screens
