/*
 * Describes a reward for display: its name and description, the message when it couldn't be
 * received in full, and the joining of several rewards into lines. Texts are chosen by type, first
 * badges, then the table of common things, then items. Merge hands the rewards one by one to
 * AddTo, which decides by a key of type, kind and failure whether two belong on one line.
 */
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

// The order matters: Merge puts these types at the top of its result in this sequence.
constexpr std::array kMergeable = {QuestIconKind::Gold, QuestIconKind::Qmp, QuestIconKind::WalkStone,
                                   QuestIconKind::Note};

bool IsMergeable(const RewardWork& reward) {
  return !reward.failure() && std::ranges::find(kMergeable, reward.type()) != kMergeable.end();
}

// Things that players own but that aren't items.
struct CommonItem {
  QuestIconKind kind;
  const char* nameId;
  int descriptionTextId;
};
// Names are looked up among the client's texts by string id, descriptions among the server's texts
// by number.
constexpr CommonItem kCommonItems[] = {
    {QuestIconKind::Exp, "SYSTEM_EXP", 500000004},
    {QuestIconKind::Gold, "SYSTEM_GOLD", 500000001},
    {QuestIconKind::Qmp, "SYSTEM_QMP_S", 500000002},
    {QuestIconKind::TreasureBoxKey, "SYSTEM_TREASURE_CHEST_KEY", 500000003},
    {QuestIconKind::WalkStone, "SYSTEM_GEM", 500000005},
    {QuestIconKind::Note, "NOTE", 500000006}};

// Null for types outside the table, such as Item and Appeal, which the callers treat separately.
const CommonItem* CommonItemOf(QuestIconKind kind) {
  const auto* found = std::ranges::find(kCommonItems, kind, &CommonItem::kind);
  return found == std::end(kCommonItems) ? nullptr : found;
}

}  // namespace

RewardWork::RewardWork(QuestIconKind type, std::int32_t kind, std::int32_t count, bool isNew,
                       std::int32_t destroyedCount, bool sentPresent, std::optional<FailureReason> failure)
    : type_(type),
      kind_(kind),
      count_(count),
      isNew_(isNew),
      destroyedCount_(destroyedCount),
      sentPresent_(sentPresent),
      failure_(failure) {}

// The item's id serves as the kind, so AddTo joins rewards of the same item. item_ stays null if
// the factory doesn't provide the item.
RewardWork::RewardWork(const masterdata::Database& tables, std::int32_t itemId, std::int32_t count,
                       bool isNew, std::int32_t destroyedCount, bool sentPresent)
    : RewardWork(QuestIconKind::Item, itemId, count, isNew, destroyedCount, sentPresent) {
  item_ = ItemFactory::CreateItemWork(tables, itemId, count, isNew);
}

// Here the kind is the id of the icon; the name's text id is kept separately for name().
RewardWork::RewardWork(const masterdata::Appeal& badge) : RewardWork(QuestIconKind::Appeal, badge.iconId, 1) {
  nameTextId_ = badge.textId;
}

std::string RewardWork::name() const {
  if (type_ == QuestIconKind::Appeal) return ServerText(nameTextId_);
  if (const auto* common = CommonItemOf(type_)) return network::ClientText(common->nameId);
  const auto item = itemWork();
  return item ? item->name : "";
}

std::string RewardWork::nameCount() const { return name() + " ×" + framework::GroupDigits(count_); }

std::string RewardWork::description() const {
  if (type_ == QuestIconKind::Appeal) return network::ClientText("REWARD_BADGE");
  if (const auto* common = CommonItemOf(type_)) return ServerText(common->descriptionTextId);
  const auto item = itemWork();
  return item ? item->description : "";
}

// A reward that went to the present box or was partly destroyed counts as a failure even without a
// failure_. Null doesn't.
bool RewardWork::IsFailure(const RewardWork* reward) {
  return reward != nullptr && (reward->sentPresent_ || reward->destroyedCount_ > 0 || reward->failure_);
}

std::string RewardWork::ReceiveErrorTextId(const RewardWork* reward, bool isOverSendPresentBox) {
  if (reward == nullptr) return "";
  // Adds the suffix unless isOverSendPresentBox is set: REWARD_BOX_OVER with it,
  // REWARD_BOX_OVER_NOTE without.
  const auto noteUnlessOver = [&](std::string id) { return isOverSendPresentBox ? id : id + "_NOTE"; };
  if (reward->failure_) {
    switch (*reward->failure_) {
      case Failure::Expire:
        return "REWARD_EXPIRE_NOTE";
      case Failure::SpaceNone:
        return noteUnlessOver("REWARD_BOX_OVER");
      case Failure::ItemOverMax:
        return noteUnlessOver("REWARD_STOCK_OVER");
      case Failure::FreeWalkStoneFailure:
        return noteUnlessOver("REWARD_GEM_FAIL");
      // Has no text, so the message stays empty although IsFailure returns true for such a reward.
      case Failure::Other:
        return "";
    }
  }
  // Reached only without a failure_. Being sent to the present box comes before destroyed items,
  // so a reward with both gets the text for the former.
  if (reward->sentPresent_) {
    if (reward->type_ == QuestIconKind::WalkStone) return "REWARD_GEM_FAIL";
    return reward->type_ == QuestIconKind::TreasureBoxKey ? "REWARD_KEY_FAIL" : "REWARD_BOX_OVER";
  }
  return reward->destroyedCount_ > 0 ? "REWARD_STOCK_OVER" : "";
}

std::string RewardWork::GetReceiveErrorMessage(const RewardWork* reward, bool isOverSendPresentBox) {
  const std::string id = ReceiveErrorTextId(reward, isOverSendPresentBox);
  return id.empty() ? "" : network::ClientText(id);
}

// Adds a reward to the line for the same thing with the same failure, or to a new line.
void RewardWork::AddTo(List& lines, const std::shared_ptr<const RewardWork>& reward) {
  // Destroyed items enter the key only as yes or no: lines with 3 and 5 destroyed are joined and
  // show 8, while one with none stays apart.
  const auto kind = [](const auto& r) {
    return std::tuple(r->type_, r->kind_, r->sentPresent_, r->destroyedCount_ > 0, r->failure_);
  };
  const auto line = std::ranges::find(lines, kind(reward), kind);
  if (line == lines.end()) return lines.push_back(reward);
  // Sums into a copy, because the line may be the very object that the caller passed in, which
  // others share and which must not change.
  const auto sum = std::make_shared<RewardWork>(**line);
  sum->count_ += reward->count_;
  sum->destroyedCount_ += reward->destroyedCount_;
  sum->isNew_ |= reward->isNew_;
  *line = sum;
}

// Runs in two passes: first the types of kMergeable that have no failure, in that order, then the
// rest as they came. Both passes join equal rewards. Item A ×1, gold 100, item A ×2 and gold 50
// become gold 150 and item A ×3.
RewardWork::List RewardWork::Merge(const List& rewards) {
  List merged;
  for (const QuestIconKind type : kMergeable) {
    for (const auto& reward : rewards) {
      if (reward->type_ == type && IsMergeable(*reward)) AddTo(merged, reward);
    }
  }
  for (const auto& reward : rewards) {
    if (!IsMergeable(*reward)) AddTo(merged, reward);
  }
  return merged;
}

}  // namespace state
