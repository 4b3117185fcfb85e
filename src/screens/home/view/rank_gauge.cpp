#include "screens/home/view/rank_gauge.h"

#include <algorithm>

#include "state/game/player_work.h"
#include "state/game/work_utilities.h"

namespace screens {

void RankGauge::Initialize(state::PlayerWork& player) {
  m_PlayerWork = &player;
  m_LimitRank = player.gaugeRank();
  Show(player.gaugeRank(), player.gaugeRankBar());
}

void RankGauge::Show(int rank, float bar) {
  m_MoveRank = rank;
  m_MoveRankBar = bar;
  m_TextRank->SetText(std::to_string(rank));
  m_SliderRankExp->Set(bar);
}

void RankGauge::OnUpdate() {
  constexpr float kStep = .1f;  // of the gauge, in a frame
  if (m_PlayerWork == nullptr) return;
  const auto now = state::WorkUtilities::CalculateRank(m_PlayerWork->rankExp());
  const int rank = m_MoveRank;
  const float bar = m_MoveRankBar;
  if (rank < now.rank) {
    if (bar < 1) {
      Show(rank, std::min(bar + kStep, 1.f));
    } else if (rank < m_LimitRank) {
      Show(rank + 1, 0);
    }
  } else if (rank == now.rank && now.bar() > bar) {
    Show(rank, std::min(bar + kStep, now.bar()));
  }
  if (rank != m_MoveRank || bar != m_MoveRankBar) m_PlayerWork->SetRankGauge(m_MoveRank, m_MoveRankBar);
}

}  // namespace screens
