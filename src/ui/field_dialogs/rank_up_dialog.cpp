#include "ui/field_dialogs/rank_up_dialog.h"

#include <fmt/format.h>

#include "engine/canvas/event_system.h"
#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/players.h"
#include "masterdata/tables/texts.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"
#include "ui/theme/look.h"

namespace ui {

using masterdata::PlayerRank;

void RankUpDialog::Show(int oldRank, int newRank, std::function<void(int)> onLimitRank, OnClick onClickClose,
                        OnClick onRankupCircle) {
  if (newRank <= oldRank) return framework::Call(onClickClose);
  auto* window = Request<RankUpDialog>();
  if (window == nullptr) return;
  window->onLimitRank_ = std::move(onLimitRank);
  window->onClickClose_ = std::move(onClickClose);
  window->onRankupCircle_ = std::move(onRankupCircle);
  window->oldRank_ = window->newRank_ = oldRank;
  window->stones_ = 0;
  window->page_ = 0;
  window->Tell(newRank);
  window->Open();
}

void RankUpDialog::Add(int newRank) {
  if (auto* window = FindOpen<RankUpDialog>()) window->Tell(newRank);
}

void RankUpDialog::OnClickClose() {
  if (page_ + 1 == pages_.size()) return Answer(onClickClose_);
  engine::EventSystem::Current().TurnPage();  // a double tap must not skip a page
  ++page_;
  ShowPage();
}

void RankUpDialog::ShowPage() {
  ShowMarkedUp(*m_MessageText, pages_[page_]);
  m_ButtonText->SetText(ClientText(page_ + 1 == pages_.size() ? "SYSTEM_BUTTON_OK" : "SYSTEM_BUTTON_NEXT"));
}

// Tells all ranks together while the player is on the first page. Later ones follow on pages of their own.
void RankUpDialog::Tell(int newRank) {
  if (newRank <= newRank_) return;
  if (page_ == 0) {
    pages_.clear();
  } else {
    oldRank_ = newRank_;
    stones_ = 0;
  }
  constexpr int kRankUp = static_cast<int>(masterdata::MessageEventType::RankUp);
  constexpr char kEmptyLine[] = "\n<size=9> </size>\n";  // an empty line of small height
  int stones = 0, points = 0;
  std::vector<std::string> news;
  for (int rank = oldRank_ + 1; rank <= newRank; ++rank) {
    const auto row = tables_.GetPlayerRank(rank), below = tables_.GetPlayerRank(rank - 1);
    if (row) stones += row->walkStone;
    if (row && below && below->remote) points += row->maxQmp - below->maxQmp;
    for (const auto& message : tables_.GetMessage(kRankUp, rank))
      news.push_back(TextTag::Replace(LocalizeManager::instance()->GetLanguageText(*message)));
  }
  // If the tables don't contain the new rank yet, the window still shows its number.
  const auto nowRow = tables_.GetPlayerRank(newRank), beforeRow = tables_.GetPlayerRank(oldRank_);
  const PlayerRank now = nowRow ? *nowRow : PlayerRank(), before = beforeRow ? *beforeRow : now;
  const bool hasWiderCircle = before.playerCircle < now.playerCircle;

  std::string text = TextTag::ReplaceValue(ClientText("RANK_UP_MESSAGE"), std::to_string(newRank));
  const auto add = [&](const char* id, auto... values) {
    text += kEmptyLine + TextTag::ReplaceValue(ClientText(id), framework::GroupDigits(values)...);
  };
  if (stones > 0) add("RANK_UP_WALK_STONE_MESSAGE", stones);
  if (points > 0) add("RANK_UP_QMP_MESSAGE", points, now.maxQmp);
  if (hasWiderCircle) add("RANK_UP_CIRCLE_RADIUS_MESSAGE", now.playerCircle);
  pages_.push_back(text);
  constexpr std::size_t kOnAPage = 2;  // more texts don't fit on the first page, and begin on the next one
  for (std::size_t i = 0; i < news.size(); ++i) {
    if (news.size() > kOnAPage && i % kOnAPage == 0)
      pages_.push_back(news[i]);
    else
      pages_.back() += kEmptyLine + news[i];
  }
  ShowPage();

  newRank_ = newRank;
  auto* gains = AcquisitionLogManager::instance();
  if (const int more = stones - std::exchange(stones_, stones); more > 0 && gains != nullptr)
    gains->AddWalkStone(more);
  engine::Try(kKind.name, [&] {
    framework::Call(onLimitRank_, newRank);
    if (hasWiderCircle) framework::Call(onRankupCircle_);
  });
}

std::string NewsOfNextRank(const masterdata::Database& tables, int rank) {
  const auto now = tables.GetPlayerRank(rank), next = tables.GetPlayerRank(rank + 1);
  if (!now || !next) return "";
  constexpr std::pair<bool PlayerRank::*, const char*> kFeatures[] = {
      {&PlayerRank::note, "HOME_NOTE"},
      {&PlayerRank::achievement, "HOME_MENU_ACHIEVEMENT"},
      {&PlayerRank::remote, "REMOTE_MODE_BEGIN"},
      {&PlayerRank::harvest, "PLAYER_STATUS_NEXT_HARVEST"},
      {&PlayerRank::walkStoneShop, "HOME_MENU_SHOP"},
      {&PlayerRank::stampRally, "HOME_MENU_STAMP_RALLY"},
      {&PlayerRank::wow, "HOME_RANGE_PAINT"},
      {&PlayerRank::circleExpansion, "PLAYER_STATUS_NEXT_CIRCLE"},
      {&PlayerRank::convenientFunction, "HOME_MENU_CONVENIENT"}};
  std::vector<std::string> names;
  for (const auto& [feature, textId] : kFeatures) {
    if ((*next).*feature && !((*now).*feature)) names.push_back(ClientText(textId));
  }
  if (!names.empty()) return fmt::to_string(fmt::join(names, " · "));
  return TextTag::ReplaceValue(ClientText("PLAYER_STATUS_NEXT_STONES"),
                               framework::GroupDigits(next->walkStone));
}

}  // namespace ui
