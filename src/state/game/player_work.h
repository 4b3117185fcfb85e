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

// How far the player is in a rank: `numerator` of `denominator`, all of it at the top.
struct RankProgress {
  std::int64_t numerator = 1, denominator = 1;
  float bar() const { return static_cast<float>(numerator) / static_cast<float>(denominator); }
};

// The player: identity, skin, and the rank with everything that it opens. The game state makes it from the
// first reply about the player and keeps it for the session.
class PlayerWork {
 public:
  PlayerWork(const masterdata::Database& tables, std::string uniqId, std::string playerName)
      : uniqId(std::move(uniqId)), m_Tables(tables), m_Name(std::move(playerName)) {}

  const std::string uniqId;
  std::string name() const;  // also before the server has answered another one
  const std::string& nameOnServer() const { return m_Name; }
  void SetName(std::string name) { m_Name = std::move(name); }
  std::shared_ptr<SkinWork> skinWork;               // none until a reply names one
  std::optional<std::int32_t> predecessorMigrated;  // a player of the earlier game was taken over

  // True when it has brought a new rank. After the first only more experience counts.
  bool SetRankExp(std::int64_t rankExp);
  bool hasRank() const { return m_HasRank; }  // not before the first experience
  std::int64_t rankExp() const { return m_RankExp; }
  std::int32_t rank() const { return m_Rank.rank; }
  RankProgress rankProgress() const;
  bool isBeginner() const;  // in the rank of those without experience

  // The gauge may lag behind the rank while the home screen plays its rise.
  void SetRankGauge(std::int32_t rank, float bar) {
    m_GaugeRank = rank;
    m_GaugeRankBar = bar;
  }
  std::int32_t gaugeRank() const { return m_GaugeRank; }
  float gaugeRankBar() const { return m_GaugeRankBar; }  // 0 to 1

  // What the rank brings.
  float playerCircleRadius() const { return m_Rank.playerCircle; }
  float tapCircleRadius() const { return static_cast<float>(m_Rank.tapRange); }
  std::int32_t maxWalkingPoints() const { return m_Rank.maxQmp; }
  bool accountEnabled() const { return m_Rank.account; }
  bool visitEnabled() const { return m_Rank.visit; }
  bool resetEnabled() const { return m_Rank.reset; }
  bool remoteEnabled() const { return m_Rank.remote; }
  bool walkStoneShopEnabled() const { return m_Rank.walkStoneShop; }
  bool stampRallyEnabled() const { return m_Rank.stampRally; }
  bool achievementEnabled() const { return m_Rank.achievement; }
  bool convenientFunctionEnabled() const { return m_Rank.convenientFunction; }
  bool rangePaintEnabled() const { return m_Rank.wow; }
  bool circleExpansionEnabled() const { return m_Rank.circleExpansion; }
  bool noteEnabled() const { return m_Rank.note; }
  bool harvestEnabled() const { return m_Rank.harvest; }
  bool forceLoginEnabled() const { return m_Rank.forceLogin; }
  bool predecessorMigrateEnabled() const { return m_Rank.orvelMigration; }

 private:
  const masterdata::Database& m_Tables;
  std::string m_Name;
  bool m_HasRank = false;
  std::int64_t m_RankExp = 0;
  masterdata::PlayerRank m_Rank;  // the row of the rank
  std::int32_t m_GaugeRank = 0;
  float m_GaugeRankBar = 0;
};

}  // namespace state
