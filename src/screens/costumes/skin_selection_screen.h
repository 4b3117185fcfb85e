#pragma once

#include "screens/figure/figure_stage.h"
#include "screens/kit/screen.h"
#include "screens/kit/step_indicator.h"
#include "ui/items/skin_scroll_list.h"
#include "ui/text/localize.h"

namespace App::Sequence::SkinSelection {

// The player's costumes: first which one, then its colour. The figure tries on what is tapped, and wears it
// once the server has agreed. Goes by the name "SkinSelection".
class SkinSelectionScreen : public Screen {
 public:
  // -- Parts of the template
  engine::Wired<FigureStage> m_Stage{"m_Stage"};
  engine::Wired<StepIndicator> m_Selector{"m_Selector"};
  engine::Wired<UI::Localize> m_LocalizeDescription{"m_LocalizeDescription"},
      m_LocalizeDecide{"m_LocalizeDecide"};
  engine::Wired<UI::SkinScrollList> m_ScrollListBody{"m_ScrollListBody"},
      m_ScrollListColor{"m_ScrollListColor"};
  void OnClickDecide();

  void OnClickBack() override;
  void OnDestroy() override;

 protected:
  bool IsReady() override;
  void SetUp() override;

 private:
  using SkinRef = std::shared_ptr<Work::SkinWork>;
  enum class Mode { BodySelector, ColorSelector };

  void ShowMode(Mode mode);
  bool Select(const Work::SkinWork& skin);
  void ChangeSkin();
  void OnRefused();

  Mode m_Mode = Mode::BodySelector;
  SkinRef m_DefaultSkin;   // worn by the player
  SkinRef m_SelectedSkin;  // tried on
};

// Puts the screen into the game.
void AddSkinSelectionScreen();

}  // namespace App::Sequence::SkinSelection
