#include "state/game/player_work.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "network/services/players.h"
#include "state/game/reading/reading.h"

namespace state {

namespace {

// The row of the rank that the experience has reached; the lowest rank's where it is too little for any. None
// without master data.
masterdata::RowRef<masterdata::PlayerRank> RankRow(const masterdata::Database& tables, std::int64_t rankExp) {
  const auto row = tables.CalculatePlayerRank(rankExp);
  return row ? row : tables.playerRankDictionary().First([](const auto&) { return true; });
}

}  // namespace

std::string PlayerWork::name() const { return network::services::MyPlayer::LastName().value_or(m_Name); }

RankProgress PlayerWork::rankProgress() const {
  const auto next = m_Tables.GetPlayerRank(m_Rank.rank + 1);
  if (!next || next->rankExp <= m_Rank.rankExp) return {};
  return {std::max<std::int64_t>(0, m_RankExp - m_Rank.rankExp), next->rankExp - m_Rank.rankExp};
}

bool PlayerWork::isBeginner() const {
  const auto first = RankRow(m_Tables, 0);
  return first && rank() <= first->rank;
}

bool PlayerWork::SetRankExp(std::int64_t rankExp) {
  if (m_HasRank && rankExp <= m_RankExp) return false;
  const auto row = RankRow(m_Tables, rankExp);
  if (!row) {
    WarnOnce("the master data has no ranks");
    return false;
  }
  const bool isNew = !m_HasRank || row->rank > rank();
  m_HasRank = true;
  m_RankExp = rankExp;
  m_Rank = *row;
  SetRankGauge(rank(), rankProgress().bar());
  return isNew;
}

}  // namespace state
