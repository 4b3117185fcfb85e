#include "state/game/player_work.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "network/services/players.h"
#include "state/game/reading/reading.h"

namespace state {

namespace {

// Returns the row of the rank for an experience, or the lowest rank if the experience is too little for any.
// Returns null without master data.
masterdata::RowRef<masterdata::PlayerRank> RankRow(const masterdata::Database& tables, std::int64_t rankExp) {
  const auto row = tables.CalculatePlayerRank(rankExp);
  return row ? row : tables.playerRankDictionary().First([](const auto&) { return true; });
}

}  // namespace

std::string PlayerWork::name() const { return network::services::MyPlayer::LastName().value_or(name_); }

RankProgress PlayerWork::rankProgress() const {
  const auto next = tables_.GetPlayerRank(rank_.rank + 1);
  if (!next || next->rankExp <= rank_.rankExp) return {};
  return {std::max<std::int64_t>(0, rankExp_ - rank_.rankExp), next->rankExp - rank_.rankExp};
}

bool PlayerWork::isBeginner() const {
  const auto first = RankRow(tables_, 0);
  return first && rank() <= first->rank;
}

bool PlayerWork::SetRankExp(std::int64_t rankExp) {
  if (hasRank_ && rankExp <= rankExp_) return false;
  const auto row = RankRow(tables_, rankExp);
  if (!row) {
    WarnOnce("the master data has no ranks");
    return false;
  }
  const bool isNew = !hasRank_ || row->rank > rank();
  hasRank_ = true;
  rankExp_ = rankExp;
  rank_ = *row;
  SetRankGauge(rank(), rankProgress().bar());
  return isNew;
}

}  // namespace state
