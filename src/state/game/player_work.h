#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "masterdata/tables/players.h"
#include "state/game/items/skin_work.h"

namespace masterdata {
class Database;
}

namespace state {

// The player's progress within a rank: `numerator` of `denominator`. Both are 1 at the highest rank.
struct RankProgress {
  std::int64_t numerator = 1, denominator = 1;
  float bar() const { return static_cast<float>(numerator) / static_cast<float>(denominator); }
};

// The player: identity, skin, and the rank with everything that it unlocks. Created from the first reply
// about the player, and kept for the session.
class PlayerWork {
 public:
  PlayerWork(const masterdata::Database& tables, std::string uniqId, std::string playerName)
      : uniqId(std::move(uniqId)), tables_(tables), name_(std::move(playerName)) {}

  const std::string uniqId;
  std::string name() const;  // the latest name, even if the server hasn't confirmed it
  const std::string& nameOnServer() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  std::shared_ptr<SkinWork> skinWork;               // null until a reply names a skin
  std::optional<std::int32_t> predecessorMigrated;  // set once a player of the earlier game was taken over

  // Returns whether the experience reaches a new rank. After the first call, only greater values count.
  bool SetRankExp(std::int64_t rankExp);
  bool hasRank() const { return hasRank_; }  // false until the experience is known
  std::int64_t rankExp() const { return rankExp_; }
  std::int32_t rank() const { return rank_.rank; }
  RankProgress rankProgress() const;
  bool isBeginner() const;  // whether the player is in the lowest rank

  // Sets what the rank gauge shows. It may lag behind the rank while the home screen animates its rise.
  void SetRankGauge(std::int32_t rank, float bar) {
    gaugeRank_ = rank;
    gaugeRankBar_ = bar;
  }
  std::int32_t gaugeRank() const { return gaugeRank_; }
  float gaugeRankBar() const { return gaugeRankBar_; }  // 0 to 1

  // Values and features that the rank brings.
  float playerCircleRadius() const { return rank_.playerCircle; }
  float tapCircleRadius() const { return static_cast<float>(rank_.tapRange); }
  std::int32_t maxWalkingPoints() const { return rank_.maxQmp; }
  bool accountEnabled() const { return rank_.account; }
  bool visitEnabled() const { return rank_.visit; }
  bool resetEnabled() const { return rank_.reset; }
  bool remoteEnabled() const { return rank_.remote; }
  bool walkStoneShopEnabled() const { return rank_.walkStoneShop; }
  bool stampRallyEnabled() const { return rank_.stampRally; }
  bool achievementEnabled() const { return rank_.achievement; }
  bool convenientFunctionEnabled() const { return rank_.convenientFunction; }
  bool rangePaintEnabled() const { return rank_.wow; }
  bool circleExpansionEnabled() const { return rank_.circleExpansion; }
  bool noteEnabled() const { return rank_.note; }
  bool harvestEnabled() const { return rank_.harvest; }
  bool forceLoginEnabled() const { return rank_.forceLogin; }
  bool predecessorMigrateEnabled() const { return rank_.orvelMigration; }

 private:
  const masterdata::Database& tables_;
  std::string name_;
  bool hasRank_ = false;
  std::int64_t rankExp_ = 0;
  masterdata::PlayerRank rank_;  // the row of the rank
  std::int32_t gaugeRank_ = 0;
  float gaugeRankBar_ = 0;
};

}  // namespace state
