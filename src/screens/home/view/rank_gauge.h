#pragma once

#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace state {
class PlayerWork;
}

namespace screens {

// Shows the player's rank and the progress to the next one. It follows the experience step by step, and shows
// a new rank only after the player was told about it.
class RankGauge : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Slider> m_SliderRankExp{"m_SliderRankExp"};
  engine::Wired<engine::Text> m_TextRank{"m_TextRank"};

  // Shows the player's rank. A rank that isn't celebrated yet comes with SetLimitRank.
  void Initialize(state::PlayerWork& player, int celebratedRank);
  void SetLimitRank(int rank) { limitRank_ = rank; }

  void OnUpdate() override;

 private:
  void Show(int rank, float bar);

  state::PlayerWork* player_ = nullptr;  // lives as long as the session, and so longer than the screen
  int limitRank_ = 0, moveRank_ = 0;
  float moveRankBar_ = 0;
};

}  // namespace screens
