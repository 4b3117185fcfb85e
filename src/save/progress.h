#pragma once

#include <optional>

#include "framework/clock/time_manager.h"
#include "save/kept.h"

namespace save {

// What the player has reached and was shown already.
class Progress : public Kept<Progress> {
 public:
  void Load();
  // Another player than the one before begins with nothing.
  void BelongTo(const std::string& playerId);

  std::int32_t playerRank() const { return playerRank_; }
  void SetPlayerRank(std::int32_t value);
  // The last one that the player has seen celebrated, or begun with.
  std::optional<std::int32_t> celebratedRank() const;
  void SetCelebratedRank(std::int32_t value);
  framework::DateTime lastLoginDateTime = kNoDate;
  bool isWarnedPermissionCamera = false, isWarnedPermissionGPS = false, isWarnedPermissionStorage = false;

  std::string unseenBoxes, dayBegin;  // JSON of the states that own them

  bool CheckMessageHistory(std::int32_t messageId) const;
  void SetMessageHistory(std::int32_t messageId);

  std::int32_t tutorialKind() const { return tutorialKind_; }
  void AddTutorialRequest(std::int32_t requestKind);
  std::int32_t TakeTutorialRequest();  // takes the smallest; 0: none
  // True when a tutorial starts now: the smallest of those asked for, unless one is running.
  bool RequestTutorial(std::int32_t requestKind);
  void EndTutorial();

  // Whether the list has a product that the player hasn't seen there.
  bool HasNewWalkStones(const Ids& products) const;
  bool HasNewConvenientFunctions(const Ids& products) const;
  void SetSeenWalkStones(const Ids& products) { SetSeen(seenWalkStones_, products); }
  void SetSeenConvenientFunctions(const Ids& products) { SetSeen(seenConvenientFunctions_, products); }
  // The shops' badges on the home screen: they come back some days after the last visit.
  static constexpr int kDayOfBadges = 3;
  bool ExistBadgeWalkStoneShop() const { return ExistBadge(visitWalkStoneShopTime); }
  bool ExistBadgeConvenientFunction() const { return ExistBadge(visitConvenientFunctionTime); }
  void DeleteBadgeWalkStoneShop() { DeleteBadge(visitWalkStoneShopTime); }
  void DeleteBadgeConvenientFunction() { DeleteBadge(visitConvenientFunctionTime); }
  std::int32_t visitWalkStoneShopTime = 0, visitConvenientFunctionTime = 0;  // Unix seconds

 private:
  friend Kept<Progress>;
  friend Row<Progress>;
  static const std::vector<Row<Progress>>& Rows();
  bool QueueTutorial(std::int32_t requestKind);
  void SetSeen(Ids& stored, const Ids& products);
  static bool ExistBadge(std::int32_t lastVisit);
  void DeleteBadge(std::int32_t& lastVisit);

  std::string playerId_;
  std::int32_t playerRank_ = -1, celebratedRank_ = -1, tutorialKind_ = 0;
  Ids messageHistory_, tutorialRequests_, seenWalkStones_, seenConvenientFunctions_;
};

}  // namespace save
