#include "state/game/player_work.h"

#include <algorithm>

#include "save/player_save.h"
#include "state/game/game_work.h"
#include "state/game/reading/hooks.h"
#include "state/game/reading/reading.h"
#include "state/game/session/announce_manager.h"

namespace state {

namespace {

// The row of the rank that the experience has reached; the lowest rank's where it is too little for any. None
// without master data.
masterdata::RowRef<masterdata::PlayerRank> RankRow(const masterdata::Database& tables, std::int64_t rankExp) {
  const auto row = tables.CalculatePlayerRank(rankExp);
  return row ? row : tables.playerRankDictionary().First([](const auto&) { return true; });
}

}  // namespace

RankProgress PlayerWork::rankProgress() const {
  const auto next = m_Tables.GetPlayerRank(m_Rank.rank + 1);
  if (!next || next->rankExp <= m_Rank.rankExp) return {};
  return {std::max<std::int64_t>(0, m_RankExp - m_Rank.rankExp), next->rankExp - m_Rank.rankExp};
}

bool PlayerWork::isBeginner() const {
  const auto first = RankRow(m_Tables, 0);
  return first && rank() <= first->rank;
}

bool PlayerWork::SetupRankExp(std::int64_t rankExp) {
  const auto row = RankRow(m_Tables, rankExp);
  if (!row) {
    WarnOnce("the master data has no ranks");
    return false;
  }
  m_RankExp = rankExp;
  m_Rank = *row;
  SetRankGauge(rank(), rankProgress().bar());
  return true;
}

void PlayerWork::SetRankExp(std::int64_t rankExp) {
  if (m_RankInitialization && rankExp <= m_RankExp) return;
  const std::int32_t oldRank = rank();
  const std::int64_t oldRankExp = m_RankExp;
  if (!SetupRankExp(rankExp)) return;

  const bool isFirst = !std::exchange(m_RankInitialization, true);
  if (!isFirst && rank() <= oldRank) return;
  GameFunction* functions = GameFunction::instance();
  if (functions != nullptr)
    isFirst ? functions->InitializePlayerRank(rank()) : functions->SetPlayerRank(rank());
  hooks.statistics.rankProperty(rank());
  if (!isFirst) {
    hooks.statistics.rankUp(rank());
    if (GameWork* game = GameWork::instance()) {
      game->announces().Enqueue(RankupAnnounce{oldRank, rank(), oldRankExp, rankExp});
      game->announces().EnqueueGameFunction();
    }
  }
  save::PlayerSave::instance().progress.SetPlayerRank(rank());
}

}  // namespace state
