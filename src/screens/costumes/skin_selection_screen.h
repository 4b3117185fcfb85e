#pragma once

#include "screens/figure/figure_stage.h"
#include "screens/kit/screen.h"
#include "screens/kit/step_indicator.h"
#include "ui/items/skin_picker.h"
#include "ui/text/localize.h"

namespace screens {

// The player's costumes: first which one, then its colour. The figure tries on what is tapped, and wears it
// once the server has agreed.
class SkinSelectionScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<FigureStage> m_Stage{"m_Stage"};
  engine::Wired<StepIndicator> m_Selector{"m_Selector"};
  engine::Wired<ui::Localize> m_LocalizeDescription{"m_LocalizeDescription"},
      m_LocalizeDecide{"m_LocalizeDecide"};
  engine::Wired<ui::SkinPicker> m_Picker{"m_Picker"};  // of what is tried on
  void OnClickDecide();

  void OnClickBack() override;
  void OnDestroy() override;

 protected:
  bool IsReady() override;
  void SetUp() override;

 private:
  enum class Mode { BodySelector, ColorSelector };

  void ShowMode(Mode mode);
  void ChangeSkin();
  void OnRefused();

  Mode mode_ = Mode::BodySelector;
  ui::SkinPicker::SkinRef defaultSkin_;  // worn by the player
};

// Puts the screen into the game.
void AddSkinSelectionScreen(state::Game& game, const field::Map& map);

}  // namespace screens
