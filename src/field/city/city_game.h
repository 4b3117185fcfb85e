#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/records/blocks.h"
#include "network/records/spots.h"

namespace field {

// What the city map asks of the session's state, and what it tells it. The game's own implementation stands
// above both; tests bring a small one.
class CityGame {
 public:
  virtual ~CityGame() = default;

  virtual bool enableGame() const = 0;            // off from the teardown of the game to its next start
  virtual int harvestNextTime() const = 0;        // seconds until a harvested field is ripe again
  virtual bool harvestEnabled() const = 0;        // by the player's rank
  virtual bool isAutoPaint() const = 0;           // visited blocks are painted by walking
  virtual bool dispMinimumCityBlock() const = 0;  // the last unpainted blocks of a section are marked
  virtual int qmp() const = 0;                    // walking points
  virtual int maxQmp() const = 0;
  // The paint percentage of a section; none while it isn't known.
  virtual std::optional<int> GetSectionPaintPercent(const std::string& sectionId) const = 0;
  // True when the section has just come so far that its blocks have to be read again.
  virtual bool AddBlockPaintPercent(int blockLevel, const std::string& blockId, int percent) = 0;

  // Parts of replies.
  using Efficacies = std::optional<std::vector<network::records::FieldEfficacy>>;
  virtual void ReflectPlayerUpdates(const network::records::Block::PlayerUpdates& playerUpdates,
                                    const Efficacies& fieldEfficacies) = 0;
  virtual void ReflectSpeed(const network::records::Spots::Speed& speed) = 0;  // what walking has brought
  virtual void ReflectRangePaint(const network::records::Wow& wow) = 0;
  virtual void ReflectWalkStone(const network::records::WalkStone& walkStone) = 0;
  virtual void ReflectBadgeCount(const network::records::BadgeCountResult& badge) = 0;
  virtual void EnqueueBlockBonusAnnounce(const std::vector<network::records::BlockBonus>& blockBonuses) = 0;
  virtual void EnqueueCriterionBoxRewardAnnounce(const std::string& blockId,
                                                 const network::records::Block::Reward& reward) = 0;

  // Lines for the player.
  virtual void LogRankExp(const network::records::Block::AddedRankExps& added,
                          const std::string& blockName) = 0;
  virtual void LogBlockPercent(const std::string& blockName, int percent) = 0;
  virtual void LogHarvest(int walkStones) = 0;
  virtual void LogUsedWalkingPoints(int usedQmp) = 0;
  virtual void LogRemoteShortageWalkingPoints() = 0;
  // For the statistics of the game: walk stones earned and spent by a reply, and check-ins.
  virtual void LogWalkStones(const network::records::Block::StateChangingsResponse& changings) = 0;
  virtual void LogSpentWalkStones(const char* onWhat, int walkStones) = 0;
  virtual void LogCheckinSpot(const std::string& spotId, int checkinCount) = 0;
};

}  // namespace field
