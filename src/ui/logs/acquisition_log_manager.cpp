#include "ui/logs/acquisition_log_manager.h"

#include <fmt/format.h>

#include "engine/canvas/text.h"
#include "framework/text/numbers.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/dialog.h"
#include "ui/text/block_name.h"

namespace ui {

using framework::GroupDigits;

namespace {

constexpr const char *kBeginColorTag = "<color=#FF7C6CFF>", *kEndColorTag = "</color>";

}  // namespace

void AcquisitionLogManager::OnCreateSingleton() {
  for (Counter& counter : m_Counters) counter.m_Tween->ReflectStart();
}

void AcquisitionLogManager::AddGain(const char* textId, std::int64_t value, IconId icon, ItemType type) {
  const auto words = [textId](std::int64_t sum) {
    return fmt::format("{} {}{}", ClientText(textId), ClientText("SYSTEM_ICON_SIGN_TIMES_LOG"),
                       GroupDigits(sum));
  };
  AddAmount(value, words, "", icon, type);
}

void AcquisitionLogManager::AddLoss(const char* textId, std::int64_t value, IconId icon, ItemType type) {
  const auto words = [textId](std::int64_t sum) {
    return fmt::format("{} {}{}{}", ClientText(textId), kBeginColorTag, GroupDigits(sum), kEndColorTag);
  };
  AddAmount(value, words, "", icon, type);
}

void AcquisitionLogManager::AddRankExp(std::int64_t value, const std::string& blockName) {
  if (value == 0) return;
  const auto words = [](std::int64_t sum) {
    return fmt::format("{} {}", ClientText("SYSTEM_RANK_EXP_S"), GroupDigits(sum));
  };
  AddAmount(value, words, LastBlockName(blockName), RankExp, ItemType::RankExp);
}

void AcquisitionLogManager::AddAmount(std::int64_t value, Words words, std::string name, IconId icon,
                                      ItemType type) {
  Notice notice = Notice::With(m_Icons, icon, words(value), std::move(name));
  notice.amount = Notice::Amount{value, std::move(words)};
  m_NoticeLogManager.Enqueue(std::move(notice));
  OnValueAdded(type);
}

void AcquisitionLogManager::AddHarvestCount(std::int64_t earned, std::int64_t earnedMax) {
  const std::string count = GroupDigits(earned) + "/" + GroupDigits(earnedMax);
  const bool full = earned >= earnedMax;
  Add(ClientText("SYSTEM_GEM") + " " +
          (full ? ClientText("SYSTEM_ICON_SPLIT_LOG_START") + count + ClientText("SYSTEM_ICON_SPLIT_LOG_END")
                : count),
      "", WalkStone, ItemType::WalkStone);
}

void AcquisitionLogManager::AddBlockBonusReward(int type, int count, float premiumRatio) {
  if (type != 0) return;
  Add(fmt::format("{} {}{}{}", ClientText("SYSTEM_QMP_S"), ClientText("SYSTEM_ICON_QMP_BONUS_LOG_START"),
                  GroupDigits(count), ClientText("SYSTEM_ICON_QMP_BONUS_LOG_END")),
      premiumRatio == 1 ? ""
                        : fmt::format("{}{}{}", ClientText("SYSTEM_ICON_RATIO_LOG_START"), premiumRatio,
                                      ClientText("SYSTEM_ICON_RATIO_LOG_END")),
      Qmp, ItemType::Qmp);
}

void AcquisitionLogManager::AddItem(const std::string& name, int value, const std::string& textureName,
                                    int iconType) {
  m_NoticeLogManager.Enqueue(
      {.message = fmt::format("{} {}{}", name, ClientText("SYSTEM_ICON_SIGN_TIMES_LOG"), GroupDigits(value)),
       .background = BackgroundOf(iconType),
       .textureName = textureName});
  OnValueAdded(ItemType::Item);
}

void AcquisitionLogManager::AddIcon(const std::string& message, int iconType, int iconId) {
  Notice notice = Notice::With(m_Icons, iconId, message);
  notice.background = BackgroundOf(iconType);
  m_NoticeLogManager.Enqueue(std::move(notice));
}

std::shared_ptr<engine::Sprite> AcquisitionLogManager::BackgroundOf(int iconType) const {
  const auto* background = m_ItemBackgrounds.Find(iconType);
  return background != nullptr ? background->sprite : nullptr;
}

void AcquisitionLogManager::Add(std::string message, std::string name, IconId icon, ItemType type) {
  m_NoticeLogManager.Enqueue(Notice::With(m_Icons, icon, std::move(message), std::move(name)));
  OnValueAdded(type);
}

void AcquisitionLogManager::OnValueAdded(ItemType type) {
  const std::map<ItemType, Type> counters = {{ItemType::Gold, Type::StatusGold},
                                             {ItemType::Qmp, Type::StatusWalkingPoints},
                                             {ItemType::WalkStone, Type::StatusWalkStone}};
  const auto found = counters.find(type);
  if (!onValueAdded.empty()) {
    onValueAdded.Raise(type);
  } else if (found != counters.end()) {
    OpenStatus(found->second);
  }
  if (found != counters.end()) Refresh(found->second);
}

void AcquisitionLogManager::Refresh(Type type) {
  const std::int64_t value = type == Type::StatusGold            ? work_.wallet().gold()
                             : type == Type::StatusWalkingPoints ? work_.walkingPoints().current()
                                                                 : work_.wallet().walkStone();
  Counter& shown = counter(type);
  if (std::exchange(shown.value, value) != value) shown.m_Text->SetText(GroupDigits(value));
}

void AcquisitionLogManager::OpenStatus(Type type) {
  if (!statusDisplay) return;
  auto& timer = counter(type).timer;
  if (timer) return timer->ResetTime();
  timer.emplace(GetTweener(type));
}

// Lines wait while a window or a celebration is open and would cover them.
void AcquisitionLogManager::OnUpdate() {
  const float delta = engine::Engine::Current().clock().delta;
  m_NoticeLogManager.m_Transform->SetActive(linesDisplay);
  if (linesDisplay && !Dialog::IsAnyOpen()) m_NoticeLogManager.Update(delta);
  for (const Type type : {Type::StatusGold, Type::StatusWalkingPoints, Type::StatusWalkStone}) {
    auto& timer = counter(type).timer;
    if (!timer) continue;
    Refresh(type);  // the new total may arrive after the panel has opened
    if (timer->Update(delta)) timer.reset();
  }
}

}  // namespace ui
