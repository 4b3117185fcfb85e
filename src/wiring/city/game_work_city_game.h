#pragma once

#include <functional>
#include <utility>

#include "field/city/city_game.h"

namespace App::Field::Maps {

// The city map's view of the game state. Lines for the player and for the statistics go to the hooks of the
// state. Connect makes it the city map's, and the city map that of the state.
class GameWorkCityGame : public CityGame {
 public:
  static void Connect(std::function<bool()> enableGame);
  explicit GameWorkCityGame(std::function<bool()> enableGame) : m_EnableGame(std::move(enableGame)) {}

  bool enableGame() const override { return m_EnableGame(); }

  int harvestNextTime() const override;
  bool harvestEnabled() const override;
  bool isAutoPaint() const override;
  bool dispMinimumCityBlock() const override;
  int qmp() const override;
  int maxQmp() const override;
  std::optional<int> GetSectionPaintPercent(const std::string& sectionId) const override;
  bool AddBlockPaintPercent(int blockLevel, const std::string& blockId, int percent) override;

  void ReflectPlayerUpdates(const Network::Entity::Block::PlayerUpdates& playerUpdates,
                            const Efficacies& fieldEfficacies) override;
  void ReflectSpeed(const Network::Entity::Spots::Speed& speed) override;
  void ReflectRangePaint(const Network::Entity::Wow& wow) override;
  void ReflectWalkStone(const Network::Entity::WalkStone& walkStone) override;
  void ReflectBadgeCount(const Network::Entity::BadgeCountResult& badge) override;
  void EnqueueBlockBonusAnnounce(const std::vector<Network::Entity::BlockBonus>& blockBonuses) override;
  void EnqueueCriterionBoxRewardAnnounce(const std::string& blockId,
                                         const Network::Entity::Block::Reward& reward) override;

  void LogRankExp(const Network::Entity::Block::AddedRankExps& added, const std::string& blockName) override;
  void LogBlockPercent(const std::string& blockName, int percent) override;
  void LogHarvest(int walkStones) override;
  void LogUsedWalkingPoints(int usedQmp) override;
  void LogRemoteShortageWalkingPoints() override;
  void LogWalkStones(const Network::Entity::Block::StateChangingsResponse& changings) override;
  void LogSpentWalkStones(const char* onWhat, int walkStones) override;
  void LogCheckinSpot(const std::string& spotId, int checkinCount) override;

 private:
  std::function<bool()> m_EnableGame;
};

}  // namespace App::Field::Maps
