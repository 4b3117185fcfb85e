#include "ui/field_dialogs/rank_up_dialog.h"

#include <fmt/format.h>

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/players.h"
#include "masterdata/tables/texts.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/text/text_tag.h"
#include "ui/theme/look.h"

namespace ui {

using masterdata::PlayerRank;

namespace {

constexpr char kEmptyLine[] = "\n<size=9> </size>\n";  // low, as a rank may bring much at once

}  // namespace

void RankUpDialog::Show(int oldRank, int newRank, std::function<void(int)> onLimitRank, OnClick onClickClose,
                        OnClick onRankupCircle) {
  if (newRank <= oldRank) return framework::Call(onClickClose);
  auto* window = Request<RankUpDialog>();
  if (window == nullptr) return;
  window->m_OnLimitRank = std::move(onLimitRank);
  window->m_OnClickClose = std::move(onClickClose);
  window->m_OnRankupCircle = std::move(onRankupCircle);
  window->m_Pages.clear();
  window->m_LastRank = oldRank;
  window->AddRanks(newRank);
  window->ShowPage();
  window->Open();
}

void RankUpDialog::Add(int newRank) {
  auto* window = FindOpen<RankUpDialog>();
  if (window == nullptr) return;
  window->AddRanks(newRank);
  ShowMarkedUp(*window->m_MessageText, window->m_Pages.front().text);
}

void RankUpDialog::AddRanks(int newRank) {
  while (m_LastRank < newRank) {
    const int rank = ++m_LastRank;
    const auto now = m_Tables.GetPlayerRank(rank);
    const auto before = m_Tables.GetPlayerRank(rank - 1);
    // A rank that the tables don't know yet is one all the same.
    PlayerRank unknown;
    unknown.rank = rank;
    AddRank(before ? *before : now ? *now : unknown, now ? *now : unknown);
  }
  MakeRoom();
}

// All pages are as high as the highest: the button stays under the finger.
void RankUpDialog::MakeRoom() {
  const engine::Rect& view = engine::RectOf(*m_MessageText->object().parent());
  const float changes = engine::RectOf(*m_Changes).size().y + theme::kGap;
  float height = m_Page->wish(1).minimum;
  for (const Page& page : m_Pages) {
    ShowMarkedUp(*m_MessageText, page.text);
    const float words = engine::Layout::LengthOf(view, 1).preferred;
    height = std::max(height, words + (page.hasChanges ? changes : 0));
  }
  m_Page->SetMinimum(1, height);
}

void RankUpDialog::AddRank(const PlayerRank& before, const PlayerRank& now) {
  const int rank = now.rank, stones = now.walkStone;
  const bool hasMorePoints = before.remote && now.remote && before.maxQmp < now.maxQmp;
  const bool hasWiderCircle = before.playerCircle < now.playerCircle;
  std::string text = TextTag::ReplaceValue(ClientText("RANK_UP_MESSAGE"), std::to_string(rank));
  const auto add = [&](const char* id, auto... values) {
    text += kEmptyLine + TextTag::ReplaceValue(ClientText(id), fmt::to_string(values)...);
  };
  if (stones > 0) add("RANK_UP_WALK_STONE_MESSAGE", stones);
  if (hasMorePoints) add("RANK_UP_QMP_MESSAGE", now.maxQmp - before.maxQmp, now.maxQmp);
  if (hasWiderCircle) add("RANK_UP_CIRCLE_RADIUS_MESSAGE", now.playerCircle);
  constexpr int kRankUp = static_cast<int>(masterdata::MessageEventType::RankUp);
  for (const auto& message : m_Tables.GetMessage(kRankUp, rank))
    text += kEmptyLine + TextTag::Replace(LocalizeManager::instance()->GetLanguageText(*message));
  const auto grow = [](RunningNumber& number, bool grows, float from, float to) {
    number.object().parent()->SetActive(grows);
    number.Set(static_cast<std::int64_t>(from));
    number.RunTo(static_cast<std::int64_t>(to));
  };
  m_Pages.push_back({text,
                     [=, this] {
                       framework::Call(m_OnLimitRank, rank);
                       auto* gains = AcquisitionLogManager::instance();
                       if (stones > 0 && gains != nullptr) gains->AddWalkStone(stones);
                       grow(*m_PointsText, hasMorePoints, before.maxQmp, now.maxQmp);
                       grow(*m_CircleText, hasWiderCircle, before.playerCircle, now.playerCircle);
                       if (hasWiderCircle) framework::Call(m_OnRankupCircle);
                     },
                     hasMorePoints || hasWiderCircle});
}

void RankUpDialog::ShowPage() {
  m_Changes->SetActive(m_Pages.front().hasChanges);
  ShowMarkedUp(*m_MessageText, m_Pages.front().text);
  engine::Try(kKind.name, [this] { framework::Call(m_Pages.front().onShown); });
}

void RankUpDialog::OnClickClose() {
  if (m_Pages.size() <= 1) return Answer(m_OnClickClose);
  m_Pages.pop_front();
  ShowPage();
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
