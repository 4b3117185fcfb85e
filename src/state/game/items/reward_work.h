#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace masterdata {
struct Appeal;
class Database;
}  // namespace masterdata

namespace state {

struct ItemWork;

enum class QuestIconKind { None, Exp, Gold, Qmp, TreasureBoxKey, WalkStone, Item, Note, Appeal };

// A line of a reward: so many of something, and what went wrong with them.
class RewardWork {
 public:
  enum class FailureReason {
    Other = 0,
    Expire = 1,
    SpaceNone = 2,
    ItemOverMax = 3,
    FreeWalkStoneFailure = 5
  };

  RewardWork(QuestIconKind type, std::int32_t kind, std::int32_t count, bool isNew = false,
             std::int32_t destroyedCount = 0, bool sentPresent = false,
             std::optional<FailureReason> failure = {});
  // A thing. The tables say what it is.
  RewardWork(const masterdata::Database& tables, std::int32_t itemId, std::int32_t count, bool isNew = false,
             std::int32_t destroyedCount = 0, bool sentPresent = false);
  explicit RewardWork(const masterdata::Appeal& badge);
  void SetFailure(FailureReason reason) { failure_ = reason; }

  QuestIconKind type() const { return type_; }
  std::int32_t kind() const { return kind_; }  // id of the item, number of the badge's picture
  std::int32_t count() const { return count_; }
  bool isNew() const { return isNew_; }
  std::int32_t destroyCount() const { return destroyedCount_; }  // lost for want of room
  bool sentPresent() const { return sentPresent_; }              // to the present box instead
  std::optional<FailureReason> failure() const { return failure_; }

  // None where the reward is no item, or one that isn't shown.
  const std::shared_ptr<ItemWork>& itemWork() const { return item_; }
  std::string name() const;
  std::string nameCount() const;  // "Tea ×1,200"
  std::string description() const;

  static bool IsFailure(const RewardWork* reward);
  // Id of the client text that tells what went wrong; empty when nothing did. The text itself comes from
  // GetReceiveErrorMessage.
  static std::string ReceiveErrorTextId(const RewardWork* reward, bool isOverSendPresentBox);
  static std::string GetReceiveErrorMessage(const RewardWork* reward, bool isOverSendPresentBox);

  // One line for all gold, one each for all walking points, walk stones and notes; then one for each thing.
  using List = std::vector<std::shared_ptr<const RewardWork>>;
  static List Merge(const List& rewards);

 private:
  static void AddTo(List& lines, const std::shared_ptr<const RewardWork>& reward);

  QuestIconKind type_;
  std::int32_t kind_, count_;
  bool isNew_;
  std::int32_t destroyedCount_;
  bool sentPresent_;
  std::optional<FailureReason> failure_;
  std::shared_ptr<ItemWork> item_;
  std::int32_t nameTextId_ = 0;  // of a badge
};

}  // namespace state
