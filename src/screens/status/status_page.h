#pragma once

#include "engine/canvas/names.h"
#include "ui/efficacies/efficacy_status_window.h"
#include "ui/tweens/tween_animation.h"

namespace state {
class Game;
class PlayerWork;
}  // namespace state

namespace screens {

// The page about the player, beside the character: name, rank, the distance walked, the area painted, and the
// badges that the player has chosen.
class StatusPage : public engine::Component {
 public:
  explicit StatusPage(const state::Game& game) : game_(game) {}

  // -- Parts of the template
  engine::Wired<ui::TweenAnimation> m_Tweener{"m_Tweener"};
  engine::Wired<engine::InputField> m_InputFieldName{"m_InputFieldName"};
  engine::Wired<engine::Slider> m_SliderRankExp{"m_SliderRankExp"};
  engine::Wired<engine::Text> m_TextRank{"m_TextRank"}, m_TextTotalRankExp{"m_TextTotalRankExp"},
      m_TextRemainingRankExp{"m_TextRemainingRankExp"};
  engine::Wired<engine::Text> m_TextNextRank{"m_TextNextRank"};
  engine::Wired<engine::Text> m_TextDay{"m_TextDay"};  // when the game's day begins
  engine::Wired<engine::Text> m_TextDistanceToday{"m_TextDistanceToday"},
      m_TextPaintAreaToday{"m_TextPaintAreaToday"};
  engine::Wired<engine::Text> m_TextTotalMoveDistance{"m_TextTotalMoveDistance"},
      m_TextTotalPaintArea{"m_TextTotalPaintArea"}, m_TextMaxBlockArea{"m_TextMaxBlockArea"};
  engine::Wired<engine::Text> m_TextCircleRadius{"m_TextCircleRadius"}, m_TextWalkStone{"m_TextWalkStone"},
      m_TextHarvestCount{"m_TextHarvestCount"};
  engine::Wired<engine::Object> m_HarvestCountBase{"m_HarvestCountBase"};
  engine::Wired<engine::Button> m_ButtonInheriting{"m_ButtonInheriting"};  // for players of the earlier game
  engine::Wired<engine::Text> m_TextItemBox{"m_TextItemBox"};
  engine::Wired<engine::Button> m_ButtonItemBox{"m_ButtonItemBox"};
  engine::Wired<engine::Object> m_Appeals{"m_Appeals"}, m_EmptyMessage{"m_EmptyMessage"};
  engine::Wired<engine::Button> m_ButtonAppeal{"m_ButtonAppeal"}, m_ButtonSkin{"m_ButtonSkin"},
      m_ButtonPreview{"m_ButtonPreview"}, m_ButtonOption{"m_ButtonOption"};

  engine::Wired<ui::EfficacyStatusWindow> m_Efficacies{"m_Efficacies"};  // the efficacies that are active

  // Shows the current state of the game.
  void Setup();
  void SetName();

 private:
  const state::PlayerWork& player() const;
  void UpdateRankExp();
  void UpdateRecords();
  void UpdateStatus();
  void UpdateEfficacies();
  void UpdateAppeal();
  void UpdateItemBox();

  const state::Game& game_;
};

// Adds a page that fills the room.
StatusPage& AddStatusPage(engine::Object& room, const state::Game& game);

}  // namespace screens
