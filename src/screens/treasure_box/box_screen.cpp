#include "screens/treasure_box/box_screen.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>
#include <sstream>

#include "engine/canvas/text.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/world/map.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/items/item_work.h"
#include "state/game/session/bag.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/items/item_detail.h"
#include "ui/logs/information_log_manager.h"
#include "ui/text/block_name.h"
#include "ui/text/text_tag.h"

namespace screens {

using engine::Seconds;
using engine::Steps;
using engine::Until;
using state::QuestIconKind;
using state::RewardWork;
using ui::ClientText;
using ui::GamePicture;
using ui::TextTag::ReplaceValue;

namespace {

// Returns the names of the areas around a block, without its own name, combined by the rules of the language.
std::string AreaAround(const std::string& names) {
  std::string area, before;
  std::istringstream rest(names);
  for (std::string name; std::getline(rest, name, '|'); before = name) {
    if (before.empty()) continue;
    area = area.empty() ? before : ReplaceValue(ClientText("PLACE_WITHIN"), before, area);
  }
  return area;
}

}  // namespace

// ---- What there is in a box

void BoxScreen::SetUp() {
  m_Results->onClickIcon = [this](const auto& reward) {
    if (isWaiting_ || isFinished_) ui::ItemDetail::Show(reward);
  };
}

// Returns the contents of the next boxes, without items that the master data doesn't know.
BoxScreen::Rewards BoxScreen::Take(std::size_t boxes) {
  Rewards rewards;
  for (const auto& [blockId, content] : std::span(game.work.boxes().unseen()).first(boxes)) {
    blockIds_.push_back(blockId);
    if (const int stones = content.freeWalkStoneCount; stones > 0)
      rewards.push_back(std::make_shared<RewardWork>(QuestIconKind::WalkStone, 0, stones));
    for (const auto& item : content.items) {
      const auto reward = std::make_shared<RewardWork>(game.tables, item.id, item.count, item.isNew,
                                                       item.destroyedCount, item.presentBox);
      if (reward->itemWork() != nullptr) rewards.push_back(reward);
    }
  }
  return rewards;
}

// Reports to the server, while the box opens, that the player has seen the new items. Then loads the player's
// state.
void BoxScreen::TellServer(const Rewards& rewards) const {
  std::vector<std::int32_t> seen;
  auto& outdated = game.work.outdated();
  for (const auto& reward : rewards) {
    outdated.walkStone |= reward->type() == QuestIconKind::WalkStone;
    if (reward->itemWork() != nullptr && reward->isNew()) seen.push_back(reward->kind());
  }
  const auto refresh = [&work = game.work] { work.GetPlayerPackage(nullptr); };
  if (seen.empty()) return refresh();
  game.work.bag().DropNew(seen, refresh);
}

// ---- Opening

void BoxScreen::Open() {
  Screen::Open();
  Run(Produce());
}

Steps BoxScreen::Produce() {
  const auto isDone = [this] { return game.work.boxes().unseen().empty(); };
  if (visit.place) {
    co_await OpenPlace();
  } else if (isDone()) {
    m_TextName->SetText(ClientText("TREASURE_BOX_EMPTY"));
  } else {
    co_await OpenBoxes();
  }
  while (!isDone()) {  // more boxes may wait after the first one, or after the random place
    isWaiting_ = true;
    m_NextButtons->SetActive(true);
    co_await Until{[this] { return !isWaiting_; }};
    co_await OpenBoxes();
  }
  m_BackButton->SetActive(true);
  isFinished_ = true;
}

Steps BoxScreen::OpenPlace() {
  m_Stage->Begin();
  co_await Until{[this] { return m_Stage->isOpened(); }};
  ShowPlace();
  co_await ShowPicture(GamePicture::Kind::Block, fmt::format("BlockIcon_{}", visit.place->iconId));
}

// Opens the next box. If all are opened together, one list shows what the whole visit has brought.
Steps BoxScreen::OpenBoxes() {
  const std::size_t waiting = game.work.boxes().unseen().size(), count = opensAll_ ? waiting : 1;
  const Rewards rewards = Take(count);
  std::ranges::copy(rewards, std::back_inserter(rewards_));
  ShowNumber(waiting - count);
  TellServer(rewards);
  m_Results->Begin(0);
  m_Picture->object().SetActive(false);
  for (auto* words : {m_TextName.get(), m_TextName2.get(), m_TextLosses.get()}) words->SetText("");
  m_Stage->Begin();
  co_await Until{[this] { return m_Stage->isOpened(); }};
  const Rewards shown = opensAll_ ? RewardWork::Merge(rewards_) : rewards;
  co_await PourOut(shown);
  if (shown.empty()) {  // the box had a part of an item; the server keeps the parts until it is complete
    m_TextName->SetText(ClientText("TREASURE_BOX_PART"));
    m_TextName2->SetText(ClientText("TREASURE_BOX_PARTS"));
  }
  ShowLosses(shown);
  if (auto* news = ui::InformationLogManager::instance()) news->AddLosses(RewardWork::Merge(rewards));
  game.work.boxes().SetSeen(count);
}

Steps BoxScreen::PourOut(const Rewards& rewards) {
  constexpr float kInterval = .1f;                       // seconds between two items
  constexpr float kPopTime = .25f, kNewPopTime = .375f;  // seconds in which an item appears
  m_Results->Begin(static_cast<int>(rewards.size()));
  for (const auto& reward : rewards) {
    const bool isCelebrated = reward->isNew() && !opensAll_ && !m_Stage->isSkipped();
    if (isCelebrated)
      co_await ShowPicture(GamePicture::Kind::ItemImage, reward->itemWork()->detailedTextureName);
    m_Results->Add(reward, m_Stage->isSkipped() ? 0 : isCelebrated ? kNewPopTime : kPopTime);
    if (!m_Stage->isSkipped()) {
      ui::SoundSetting::PlaySound("SE_TREASURE_CHEST_RESULT");
      co_await Seconds{isCelebrated ? kNewPopTime : kInterval};
    }
    if (!isCelebrated) continue;
    const auto isRead = std::make_shared<bool>(false);
    ui::ItemDetail::ShowNew(reward, [isRead] { *isRead = true; });
    co_await Until{[isRead] { return *isRead; }};
    m_Picture->object().SetActive(false);
  }
}

// Waits until the picture has been seen, even after a skip.
Steps BoxScreen::ShowPicture(GamePicture::Kind kind, const std::string& name) {
  m_Picture->object().SetActive(true);
  m_Picture->Show(kind, name);
  m_PictureTween->Begin();
  co_await Until{[this] { return !m_PictureTween->isPlaying(); }};
}

void BoxScreen::ShowPlace() {
  m_TextName->SetText(ui::LastBlockName(visit.place->name));
  m_TextName2->SetText(AreaAround(visit.place->name));
}

void BoxScreen::ShowNumber(std::size_t left) const {
  const std::size_t opened = blockIds_.size(), all = opened + left;
  const std::string text = ClientText(opensAll_ ? "TREASURE_BOX_ALL" : "TREASURE_BOX_NUMBER");
  m_TextNumber->SetText(all > 1 ? ReplaceValue(text, std::to_string(all), std::to_string(opened)) : "");
}

void BoxScreen::ShowLosses(const Rewards& rewards) const {
  std::string reasons;
  for (const auto& reward : rewards) {
    const std::string why = RewardWork::GetReceiveErrorMessage(reward.get(), true);
    if (reasons.find(why) == std::string::npos) reasons += (reasons.empty() ? "" : "\n") + why;
  }
  ui::ShowMarkedUp(*m_TextLosses, reasons);
}

// ---- Going on

void BoxScreen::OnClickNext(bool opensAll) {
  opensAll_ = opensAll;
  m_NextButtons->SetActive(false);
  isWaiting_ = false;
}

// While there are more boxes, the back key opens all of them together.
void BoxScreen::OnClickBack() {
  if (isWaiting_) return OnClickNext(true);
  if (isFinished_) Back();
}

void BoxScreen::Close() {
  m_Stage->object().SetActive(false);
  if (auto* city = map.city.get()) {
    for (const std::string& id : blockIds_) city->replies().ReleaseCriterionBoxRewardConnect(id);
  }
  Screen::Close();
}

}  // namespace screens
