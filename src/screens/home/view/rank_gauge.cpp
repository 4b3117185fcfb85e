#include "screens/home/view/rank_gauge.h"

#include <algorithm>

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "state/game/player_work.h"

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
  const float reached = m_PlayerWork->rankProgress().bar();
  const int rank = m_MoveRank;
  const float bar = m_MoveRankBar;
  if (rank < m_PlayerWork->rank()) {
    if (bar < 1) {
      Show(rank, std::min(bar + kStep, 1.f));
    } else if (rank < m_LimitRank) {
      Show(rank + 1, 0);
    }
  } else if (rank == m_PlayerWork->rank() && reached > bar) {
    Show(rank, std::min(bar + kStep, reached));
  }
  if (rank != m_MoveRank || bar != m_MoveRankBar) m_PlayerWork->SetRankGauge(m_MoveRank, m_MoveRankBar);
}

}  // namespace screens
