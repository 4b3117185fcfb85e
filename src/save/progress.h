#pragma once

#include <optional>

#include "framework/clock/time_manager.h"
#include "save/kept.h"

namespace save {

// The player's progress, and what the player has already been shown.
class Progress : public Kept<Progress> {
 public:
  void Load();
  // Clears the progress if it belongs to another player.
  void BelongTo(const std::string& playerId);

  std::int32_t playerRank() const { return playerRank_; }
  void SetPlayerRank(std::int32_t value);
  // The last rank whose celebration the player has seen, or the rank with which the player began.
  std::optional<std::int32_t> celebratedRank() const;
  void SetCelebratedRank(std::int32_t value);
  framework::DateTime lastLoginDateTime = kNoDate;
  bool isWarnedPermissionCamera = false, isWarnedPermissionGPS = false, isWarnedPermissionStorage = false;

  std::string unseenBoxes, dayBegin;  // JSON; only the classes FoundBoxes and Today read and write it

  bool CheckMessageHistory(std::int32_t messageId) const;
  void SetMessageHistory(std::int32_t messageId);

  std::int32_t tutorialKind() const { return tutorialKind_; }
  void AddTutorialRequest(std::int32_t requestKind);
  std::int32_t TakeTutorialRequest();  // removes and returns the smallest request; 0: none
  // Requests a tutorial. If none is running, starts the smallest requested one and returns true.
  bool RequestTutorial(std::int32_t requestKind);
  void EndTutorial();

  // Whether the list contains a product that the player hasn't seen in the shop.
  bool HasNewWalkStones(const Ids& products) const;
  bool HasNewConvenientFunctions(const Ids& products) const;
  void SetSeenWalkStones(const Ids& products) { SetSeen(seenWalkStones_, products); }
  void SetSeenConvenientFunctions(const Ids& products) { SetSeen(seenConvenientFunctions_, products); }
  // The shops' badges on the home screen disappear with a visit to the shop, and come back after this many
  // days.
  static constexpr int kDayOfBadges = 3;
  bool ExistBadgeWalkStoneShop() const { return ExistBadge(visitWalkStoneShopTime); }
  bool ExistBadgeConvenientFunction() const { return ExistBadge(visitConvenientFunctionTime); }
  void DeleteBadgeWalkStoneShop() { DeleteBadge(visitWalkStoneShopTime); }
  void DeleteBadgeConvenientFunction() { DeleteBadge(visitConvenientFunctionTime); }
  std::int32_t visitWalkStoneShopTime = 0, visitConvenientFunctionTime = 0;  // Unix seconds

 private:
  friend Kept<Progress>;
  friend Row<Progress>;
  static std::span<const Row<Progress>> Rows();
  bool QueueTutorial(std::int32_t requestKind);
  void SetSeen(Ids& stored, const Ids& products);
  static bool ExistBadge(std::int32_t lastVisit);
  void DeleteBadge(std::int32_t& lastVisit);

  std::string playerId_;
  std::int32_t playerRank_ = -1, celebratedRank_ = -1, tutorialKind_ = 0;
  Ids messageHistory_, tutorialRequests_, seenWalkStones_, seenConvenientFunctions_;
};

}  // namespace save
