#pragma once

#include "engine/canvas/names.h"
#include "screens/kit/close_up_camera.h"
#include "screens/kit/screen.h"
#include "screens/kit/step_indicator.h"
#include "state/game/game_work.h"
#include "ui/items/skin_picker.h"

namespace screens {

// The height of the buttons, and how far the decide button moves aside for the back button.
inline constexpr float kButtonRow = 58, kDecideBesideBack = 44;

// Lets a new player choose a character, its colour and a name, in this order. The character is shown above.
class PlayerCreationScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<StepIndicator> m_Selector{"m_Selector"};
  engine::Wired<ui::Localize> m_LocalizeDescription{"m_LocalizeDescription"};
  engine::Wired<ui::SkinPicker> m_Picker{"m_Picker"};
  engine::Wired<engine::InputField> m_InputFieldName{"m_InputFieldName"};
  engine::Wired<engine::Button> m_BackButton{"m_BackButton"}, m_DecideButton{"m_DecideButton"};
  engine::Wired<engine::Text> m_TextDecide{"m_TextDecide"};
  engine::Wired<CloseUpCamera> m_Camera{"m_Camera"};

  void OnClickDecide();
  void OnClickBack() override;

  void OnCreate() override;
  void Open() override;
  void OnDestroy() override;

 protected:
  void SetUp() override;

 private:
  using CreateError = state::GameWork::CreateError;
  enum class Mode { BodySelector, ColorSelector, NameEditor };

  // What was typed, while the player is back at the colours, or the game restarts.
  std::string& playerName() const;
  void SetMode(Mode mode);
  void ShowFigure();
  void CreatePlayer();
  void OnFailure(CreateError error);

  Mode mode_ = Mode::BodySelector;
};

void AddPlayerCreationScreen(state::Game& game, const field::Map& map);

}  // namespace screens
