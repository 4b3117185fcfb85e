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

// A line of a reward: what the player gets, how many of it, and how many couldn't be received.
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
  // Creates a reward of items, which are looked up in the tables.
  RewardWork(const masterdata::Database& tables, std::int32_t itemId, std::int32_t count, bool isNew = false,
             std::int32_t destroyedCount = 0, bool sentPresent = false);
  explicit RewardWork(const masterdata::Appeal& badge);
  void SetFailure(FailureReason reason) { failure_ = reason; }

  QuestIconKind type() const { return type_; }
  std::int32_t kind() const { return kind_; }  // id of the item, or number of the badge's picture
  std::int32_t count() const { return count_; }
  bool isNew() const { return isNew_; }
  std::int32_t destroyCount() const { return destroyedCount_; }  // lost for lack of room
  bool sentPresent() const { return sentPresent_; }              // sent to the present box instead
  std::optional<FailureReason> failure() const { return failure_; }

  // Null if the reward isn't an item, or is an item that isn't shown.
  const std::shared_ptr<ItemWork>& itemWork() const { return item_; }
  std::string name() const;
  std::string nameCount() const;  // "Tea ×1,200"
  std::string description() const;

  static bool IsFailure(const RewardWork* reward);
  // Returns the id of the client text that explains what went wrong, or an empty text if nothing did.
  // GetReceiveErrorMessage returns the text itself.
  static std::string ReceiveErrorTextId(const RewardWork* reward, bool isOverSendPresentBox);
  static std::string GetReceiveErrorMessage(const RewardWork* reward, bool isOverSendPresentBox);

  using List = std::vector<std::shared_ptr<const RewardWork>>;
  // Combines rewards: one line each for all gold, walking points, walk stones and notes, then one for each
  // other thing.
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
  std::int32_t nameTextId_ = 0;  // name of a badge
};

}  // namespace state
