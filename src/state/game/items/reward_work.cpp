#include "state/game/items/reward_work.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "framework/text/numbers.h"
#include "masterdata/tables/system.h"
#include "network/request/hooks.h"
#include "state/game/items/item_work.h"
#include "state/game/reading/reading.h"

namespace state {
namespace {

using Failure = RewardWork::FailureReason;

constexpr std::array kMergeable = {QuestIconKind::Gold, QuestIconKind::Qmp, QuestIconKind::WalkStone,
                                   QuestIconKind::Note};

bool IsMergeable(const RewardWork& reward) {
  return !reward.failure() && std::ranges::find(kMergeable, reward.type()) != kMergeable.end();
}

// What players own without its being an item.
struct CommonItem {
  QuestIconKind kind;
  const char* nameId;
  int descriptionTextId;
};
constexpr CommonItem kCommonItems[] = {
    {QuestIconKind::Exp, "SYSTEM_EXP", 500000004},
    {QuestIconKind::Gold, "SYSTEM_GOLD", 500000001},
    {QuestIconKind::Qmp, "SYSTEM_QMP_S", 500000002},
    {QuestIconKind::TreasureBoxKey, "SYSTEM_TREASURE_CHEST_KEY", 500000003},
    {QuestIconKind::WalkStone, "SYSTEM_GEM", 500000005},
    {QuestIconKind::Note, "NOTE", 500000006}};

const CommonItem* CommonItemOf(QuestIconKind kind) {
  const auto* found = std::ranges::find(kCommonItems, kind, &CommonItem::kind);
  return found == std::end(kCommonItems) ? nullptr : found;
}

}  // namespace

RewardWork::RewardWork(QuestIconKind type, std::int32_t kind, std::int32_t count, bool isNew,
                       std::int32_t destroyedCount, bool sentPresent, std::optional<FailureReason> failure)
    : m_Type(type),
      m_Kind(kind),
      m_Count(count),
      m_IsNew(isNew),
      m_DestroyedCount(destroyedCount),
      m_SentPresent(sentPresent),
      m_Failure(failure) {}

RewardWork::RewardWork(const masterdata::Database& tables, std::int32_t itemId, std::int32_t count,
                       bool isNew, std::int32_t destroyedCount, bool sentPresent)
    : RewardWork(QuestIconKind::Item, itemId, count, isNew, destroyedCount, sentPresent) {
  m_ItemWork = ItemFactory::CreateItemWork(tables, itemId, count, isNew);
}

RewardWork::RewardWork(const masterdata::Appeal& badge) : RewardWork(QuestIconKind::Appeal, badge.iconId, 1) {
  m_NameTextId = badge.textId;
}

std::string RewardWork::name() const {
  if (m_Type == QuestIconKind::Appeal) return ServerText(m_NameTextId);
  if (const auto* common = CommonItemOf(m_Type)) return network::ClientText(common->nameId);
  const auto item = itemWork();
  return item ? item->name : "";
}

std::string RewardWork::nameCount() const { return name() + " ×" + framework::GroupDigits(m_Count); }

std::string RewardWork::description() const {
  if (m_Type == QuestIconKind::Appeal) return network::ClientText("REWARD_BADGE");
  if (const auto* common = CommonItemOf(m_Type)) return ServerText(common->descriptionTextId);
  const auto item = itemWork();
  return item ? item->description : "";
}

bool RewardWork::IsFailure(const RewardWork* reward) {
  return reward != nullptr && (reward->m_SentPresent || reward->m_DestroyedCount > 0 || reward->m_Failure);
}

std::string RewardWork::ReceiveErrorTextId(const RewardWork* reward, bool isOverSendPresentBox) {
  if (reward == nullptr) return "";
  const auto noteUnlessOver = [&](std::string id) { return isOverSendPresentBox ? id : id + "_NOTE"; };
  if (reward->m_Failure) {
    switch (*reward->m_Failure) {
      case Failure::Expire:
        return "REWARD_EXPIRE_NOTE";
      case Failure::SpaceNone:
        return noteUnlessOver("REWARD_BOX_OVER");
      case Failure::ItemOverMax:
        return noteUnlessOver("REWARD_STOCK_OVER");
      case Failure::FreeWalkStoneFailure:
        return noteUnlessOver("REWARD_GEM_FAIL");
      case Failure::Other:
        return "";
    }
  }
  if (reward->m_SentPresent) {
    if (reward->m_Type == QuestIconKind::WalkStone) return "REWARD_GEM_FAIL";
    return reward->m_Type == QuestIconKind::TreasureBoxKey ? "REWARD_KEY_FAIL" : "REWARD_BOX_OVER";
  }
  return reward->m_DestroyedCount > 0 ? "REWARD_STOCK_OVER" : "";
}

std::string RewardWork::GetReceiveErrorMessage(const RewardWork* reward, bool isOverSendPresentBox) {
  const std::string id = ReceiveErrorTextId(reward, isOverSendPresentBox);
  return id.empty() ? "" : network::ClientText(id);
}

// To the line of its kind, where there is one to which the same has happened.
void RewardWork::AddTo(List& lines, const std::shared_ptr<const RewardWork>& reward) {
  const auto kind = [](const auto& r) {
    return std::tuple(r->m_Type, r->m_Kind, r->m_SentPresent, r->m_DestroyedCount > 0, r->m_Failure);
  };
  const auto line = std::ranges::find(lines, kind(reward), kind);
  if (line == lines.end()) return lines.push_back(reward);
  const auto sum = std::make_shared<RewardWork>(**line);
  sum->m_Count += reward->m_Count;
  sum->m_DestroyedCount += reward->m_DestroyedCount;
  sum->m_IsNew |= reward->m_IsNew;
  *line = sum;
}

RewardWork::List RewardWork::Merge(const List& rewards) {
  List merged;
  for (const QuestIconKind type : kMergeable) {
    for (const auto& reward : rewards) {
      if (reward->m_Type == type && IsMergeable(*reward)) AddTo(merged, reward);
    }
  }
  for (const auto& reward : rewards) {
    if (!IsMergeable(*reward)) AddTo(merged, reward);
  }
  return merged;
}

}  // namespace state
