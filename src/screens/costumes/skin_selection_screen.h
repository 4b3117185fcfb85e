#pragma once

#include "screens/figure/figure_stage.h"
#include "screens/kit/screen.h"
#include "screens/kit/step_indicator.h"
#include "ui/items/skin_picker.h"
#include "ui/text/localize.h"

namespace screens {

// Lets the player choose a costume, and then its colour. The character tries on the selected one, and keeps
// it once the server has agreed.
class SkinSelectionScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<FigureStage> m_Stage{"m_Stage"};
  engine::Wired<StepIndicator> m_Selector{"m_Selector"};
  engine::Wired<ui::Localize> m_LocalizeDescription{"m_LocalizeDescription"},
      m_LocalizeDecide{"m_LocalizeDecide"};
  engine::Wired<ui::SkinPicker> m_Picker{"m_Picker"};  // selects the costume to try on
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
  ui::SkinPicker::SkinRef defaultSkin_;  // the costume that the player wears
};

void AddSkinSelectionScreen(state::Game& game, const field::Map& map);

}  // namespace screens
