#include "state/game/player_work.h"

#include "save/player_save.h"
#include "state/game/game_work.h"
#include "state/game/reading/hooks.h"
#include "state/game/reading/reading.h"
#include "state/game/session/announce_manager.h"
#include "state/game/work_utilities.h"

namespace state {

bool PlayerWork::SetupRankExp(std::int64_t rankExp) {
  const auto row = WorkUtilities::RankRow(rankExp);
  if (!row) {
    WarnOnce("the master data has no ranks");
    return false;
  }
  m_RankExp = rankExp;
  m_Rank = *row;
  const auto gauge = WorkUtilities::CalculateRank(rankExp);
  SetRankGauge(gauge.rank, gauge.bar());
  return true;
}

void PlayerWork::SetRankExp(std::int64_t rankExp) {
  if (m_RankInitialization && rankExp <= m_RankExp) return;
  const std::int32_t oldRank = rank();
  const std::int64_t oldRankExp = m_RankExp;
  const bool couldHarvest = harvestEnabled();
  if (!SetupRankExp(rankExp)) return;

  const bool isFirst = !std::exchange(m_RankInitialization, true);
  if (!isFirst && rank() <= oldRank) return;
  GameFunction* functions = GameFunction::instance();
  if (functions != nullptr)
    isFirst ? functions->InitializePlayerRank(rank()) : functions->SetPlayerRank(rank());
  hooks.statistics.rankProperty(rank());
  if (!isFirst) {
    hooks.statistics.rankUp(rank());
    if (harvestEnabled() != couldHarvest) hooks.map.refreshCityBlocks();  // ripe fields show from now on
    if (GameWork* game = GameWork::instance()) {
      game->announces().Enqueue(RankupAnnounce{oldRank, rank(), oldRankExp, rankExp});
      game->announces().EnqueueGameFunction();
    }
  }
  save::PlayerSave::instance().progress.SetPlayerRank(rank());
}

}  // namespace state
