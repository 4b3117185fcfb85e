/*
 * An adapter that gives the city map its game interface on top of the global game state. Its only
 * own data is the function behind enableGame; the rest is read from or written to the state at the
 * time of the call. Getters answer the map's questions, the Reflect and Enqueue methods hand over
 * parts of replies, and the Log methods report to the player or the statistics.
 */
#pragma once

#include <functional>
#include <utility>

#include "field/city/city_game.h"

namespace wiring {

// The city map's view of the game state. Lines for the player and for the statistics go to the hooks of the
// state. Connect makes it the city map's, and the city map that of the state.
class GameWorkCityGame : public field::CityGame {
 public:
  // A further call replaces both the map's game and the state's map hooks.
  static void Connect(std::function<bool()> enableGame);
  explicit GameWorkCityGame(std::function<bool()> enableGame) : m_EnableGame(std::move(enableGame)) {}

  // Asks the function anew each time, so the answer can change during play. It must not be empty,
  // as calling an empty std::function throws.
  bool enableGame() const override { return m_EnableGame(); }

  int harvestNextTime() const override;
  bool harvestEnabled() const override;
  bool isAutoPaint() const override;
  bool dispMinimumCityBlock() const override;
  int qmp() const override;
  int maxQmp() const override;
  // Gives nullopt if no percentage is known, which is different from 0.
  std::optional<int> GetSectionPaintPercent(const std::string& sectionId) const override;
  bool AddBlockPaintPercent(int blockLevel, const std::string& blockId, int percent) override;

  void ReflectPlayerUpdates(const network::records::Block::PlayerUpdates& playerUpdates,
                            const Efficacies& fieldEfficacies) override;
  void ReflectSpeed(const network::records::Spots::Speed& speed) override;
  void ReflectRangePaint(const network::records::Wow& wow) override;
  void ReflectWalkStone(const network::records::WalkStone& walkStone) override;
  void ReflectBadgeCount(const network::records::BadgeCountResult& badge) override;
  void EnqueueBlockBonusAnnounce(const std::vector<network::records::BlockBonus>& blockBonuses) override;
  void EnqueueCriterionBoxRewardAnnounce(const std::string& blockId,
                                         const network::records::Block::Reward& reward) override;

  void LogRankExp(const network::records::Block::AddedRankExps& added, const std::string& blockName) override;
  void LogBlockPercent(const std::string& blockName, int percent) override;
  // Only a notice for the player; the statistics of harvests are sent by LogWalkStones, from the
  // whole reply.
  void LogHarvest(int walkStones) override;
  void LogUsedWalkingPoints(int usedQmp) override;
  void LogRemoteShortageWalkingPoints() override;
  // Also requests an update for each of the player, the badge count and the walk stones that the
  // reply lacks, so leaving this call out would cost more than a line in the statistics.
  void LogWalkStones(const network::records::Block::StateChangingsResponse& changings) override;
  void LogSpentWalkStones(const char* onWhat, int walkStones) override;
  void LogCheckinSpot(const std::string& spotId, int checkinCount) override;

 private:
  std::function<bool()> m_EnableGame;
};

}  // namespace wiring
