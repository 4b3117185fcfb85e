#include "ui/logs/information_log_manager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/canvas_group.h"
#include "framework/text/numbers.h"
#include "framework/text/placeholders.h"
#include "ui/dialogs/speed_alert_window.h"
#include "ui/roots/ui_root.h"
#include "ui/text/date_words.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace ui {

using framework::GroupDigits;

namespace {

// Inserts the values into a client text. Break marks stay in the text, because the label uses them.
std::string Fill(const char* textId, std::initializer_list<std::string> values) {
  std::string text = ClientText(textId);
  int index = 0;
  for (const std::string& value : values) text = framework::FillValue(std::move(text), index++, value);
  return text;
}

}  // namespace

void InformationLogManager::AddMessage(const std::string& message, int iconId, bool sound) {
  Notice notice = Notice::With(m_Icons, iconId, message);
  notice.sound = sound;
  m_NoticeLogManager.Enqueue(std::move(notice));
}

void InformationLogManager::AddSpotCheckin(const std::string& date, const std::string& name,
                                           int checkinCount) {
  AddMessage(TextTag::ReplaceValue(ClientText("SPOT_CHECKIN_RESULT"), date, name, GroupDigits(checkinCount)),
             Spot);
}
void InformationLogManager::AddSpotAttributeCheckin(const std::vector<std::string>& names) {
  AddMessage(TextTag::ReplaceValue(ClientText("SPOT_CHECKIN_ATTRIBUTE_RESULT"),
                                   fmt::to_string(fmt::join(names, " · "))),
             Spot);
}
// The message leaves out a distance of 0, which is common: another device may have counted the same walk
// already, so that only blocks are new.
void InformationLogManager::AddBackgroundVisitedCount(int visitCount, const std::string& distance,
                                                      std::function<bool()> lasts) {
  const char* words = distance.empty()  ? "LOG_BACKGROUND_PAINTED"
                      : visitCount == 0 ? "LOG_BACKGROUND_WALKED"
                                        : "LOG_BACKGROUND_VISITED";
  m_NoticeLogManager.Enqueue({.message = Fill(words, {GroupDigits(visitCount), distance}),
                              .lasts = std::move(lasts),
                              .isUrgent = true});
}
void InformationLogManager::AddPresentBox(const std::string& name, int count) {
  AddMessage(Fill("LOG_PRESENT_BOX_SEND_ITEMS", {TextTag::RemoveWordWrapTags(name), GroupDigits(count)}),
             PresentBox);
}
void InformationLogManager::AddDestroyedItem() { AddMessage(ClientText("LOG_REVOCATION_ITEMS"), PresentBox); }
void InformationLogManager::AddLosses(const state::RewardWork::List& rewards) {
  for (const auto& reward : rewards) {
    if (reward->sentPresent()) AddPresentBox(reward->name(), reward->count());
  }
  if (std::ranges::any_of(rewards, [](const auto& reward) { return reward->destroyCount() > 0; }))
    AddDestroyedItem();
}

void InformationLogManager::AddBlockPercents(const std::string& id, const std::string& name, int percent,
                                             bool isTown) {
  const char* words = isTown ? "LOG_BLOCK_OPENING_RATE_TOWN" : "LOG_BLOCK_OPENING_RATE";
  Notice notice = Notice::With(m_Icons, PaintPercent, Fill(words, {name, std::to_string(percent)}));
  notice.subject = id;
  m_NoticeLogManager.Enqueue(std::move(notice));
}
void InformationLogManager::AddRemoteShortageWalkingPoints() {
  AddMessage(ClientText("LOG_REMOTE_TAP_SHORTAGE_QMP"), Qmp, false);
}
void InformationLogManager::AddHarvestOver() {
  m_NoticeLogManager.Enqueue({.message = WordsOfToday("LOG_HARVEST_OVER")});
}
void InformationLogManager::AddBlockBonusReward(int type, int count, float premiumRatio) {
  if (type != 0) return;
  const int value = static_cast<int>(count * premiumRatio);
  AddMessage(Fill("LOG_BLOCK_BONUS_QMP", {GroupDigits(value)}), PaintPercent);
}
void InformationLogManager::AddPlaceShopItem(int nameTextId, int prefabId) {
  const std::string name = LocalizeManager::instance()->GetServerText(nameTextId);
  Notice notice = Notice::With(m_PlaceIcons, prefabId, Fill("LOG_PLACE_SHOP_ADD_ITEMS", {name}));
  notice.scale = glm::vec3(.5f);
  m_NoticeLogManager.Enqueue(std::move(notice));
}
void InformationLogManager::AddSentBoxes(int count) {
  Notice notice = Notice::With(m_Icons, PresentBox, Fill("LOG_BOXES_SENT", {GroupDigits(count)}));
  notice.sound = false;
  notice.isUrgent = true;
  m_NoticeLogManager.Enqueue(std::move(notice));
}
void InformationLogManager::AddWaitingBlocks(int count) {
  m_NoticeLogManager.Enqueue({.message = Fill("LOG_BLOCKS_WAITING", {GroupDigits(count)}), .isUrgent = true});
}
void InformationLogManager::AddNothingNew() {
  m_NoticeLogManager.Enqueue({.message = ClientText("LOG_WALK_NOTHING_NEW"), .isUrgent = true});
}
void InformationLogManager::AddWalkCounting(std::function<bool()> lasts) {
  m_NoticeLogManager.Enqueue(
      {.message = ClientText("LOG_WALK_COUNTING"), .sound = false, .lasts = std::move(lasts)});
}
void InformationLogManager::AddLost(const std::string& reasonId, std::function<bool()> lasts) {
  Notice notice = Notice::With(m_Icons, Connection, ClientText(reasonId));
  notice.sound = false;
  notice.lasts = std::move(lasts);
  m_NoticeLogManager.Enqueue(std::move(notice));
}
void InformationLogManager::AddPositionBack() {
  AddMessage(ClientText("LOG_POSITION_BACK"), Connection, false);
}
void InformationLogManager::AddConnectionBack() {
  AddMessage(ClientText("LOG_CONNECTION_BACK"), Connection, false);
}
void InformationLogManager::AddLateAnswer(const std::string& textId, const std::string& subject) {
  AddMessage(Fill(textId.c_str(), {subject}), Connection, false);
}

void InformationLogManager::AddEfficacyAfterDays(int efficacyIconType, const std::string& name, int days) {
  AddEfficacy(efficacyIconType, Fill("LOG_PLAYER_EFFICACY_LOST_TIME_D", {std::to_string(days), name}));
}
void InformationLogManager::AddEfficacyAfterHours(int efficacyIconType, const std::string& name, int hours) {
  AddEfficacy(efficacyIconType, Fill("LOG_PLAYER_EFFICACY_LOST_TIME_H", {std::to_string(hours), name}));
}
void InformationLogManager::AddEfficacyAfterMinutes(int efficacyIconType, const std::string& name,
                                                    int minutes) {
  AddEfficacy(efficacyIconType, Fill("LOG_PLAYER_EFFICACY_LOST_TIME_M", {std::to_string(minutes), name}));
}
void InformationLogManager::AddEfficacyFinish(int efficacyIconType, const std::string& name) {
  AddEfficacy(efficacyIconType, Fill("LOG_PLAYER_EFFICACY_LOST", {name}));
}
void InformationLogManager::AddEfficacy(int efficacyIconType, std::string message) {
  m_NoticeLogManager.Enqueue(Notice::With(m_EfficacyIcons, efficacyIconType, std::move(message)));
}

// Hides the log, and holds new lines back, while a window or a celebration is open and would cover them. For
// an urgent line, the log comes in front of the window. But it waits for a celebration, which soon ends by
// itself, and for the warning with which each game begins: nobody reads both at once.
void InformationLogManager::OnUpdate() {
  constexpr float kFade = .2f;  // seconds
  const float delta = engine::Engine::Current().clock().delta;
  const bool isCovered = Dialog::IsAnyOpen(),
             waits = Dialog::IsAnyOpen("Root Foreground") || SpeedAlertWindow::IsOpen();
  const bool isRead = !isCovered || (m_NoticeLogManager.IsUrgent() && !waits);
  object().SetParent(UIRoot::FindRoot(isCovered ? "Root System" : "Root Foreground"));
  if (isCovered) object().SetAsLastSibling();
  m_Group->SetAlpha(std::clamp(m_Group->alpha() + (isRead ? delta : -delta) / kFade, 0.f, 1.f));
  if (isRead) m_NoticeLogManager.Update(delta, isCovered);
}

}  // namespace ui
