#include "screens/home/view/rank_gauge.h"

#include <algorithm>

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/scene/engine.h"
#include "state/game/player_work.h"

namespace screens {

void RankGauge::Initialize(state::PlayerWork& player, int celebratedRank) {
  player_ = &player;
  limitRank_ = std::min(player.gaugeRank(), celebratedRank);
  Show(limitRank_, limitRank_ < player.gaugeRank() ? 1 : player.gaugeRankBar());
}

void RankGauge::Show(int rank, float bar) {
  moveRank_ = rank;
  moveRankBar_ = bar;
  m_TextRank->SetText(std::to_string(rank));
  m_SliderRankExp->Set(bar);
}

void RankGauge::OnUpdate() {
  constexpr float kSpeed = 3;  // gauges per second
  if (player_ == nullptr) return;
  const float step = kSpeed * engine::Engine::Current().clock().delta;
  const float reached = player_->rankProgress().bar();
  const int rank = moveRank_;
  const float bar = moveRankBar_;
  if (rank < player_->rank()) {
    if (bar < 1) {
      Show(rank, std::min(bar + step, 1.f));
    } else if (rank < limitRank_) {
      Show(rank + 1, 0);
    }
  } else if (rank == player_->rank() && reached > bar) {
    Show(rank, std::min(bar + step, reached));
  }
  if (rank != moveRank_ || bar != moveRankBar_) player_->SetRankGauge(moveRank_, moveRankBar_);
}

}  // namespace screens
