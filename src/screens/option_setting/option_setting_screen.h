#pragma once

#include "save/player_save.h"
#include "save/settings.h"
#include "screens/kit/screen.h"
#include "screens/option_setting/option_page.h"
#include "state/game/game.h"

namespace screens {

// The player's settings, help, and what concerns the account. Every change works at once, and is written a
// moment later: the game may be closed on any page.
class OptionSettingScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<OptionPage> m_MainPage{"m_MainPage"};

  // A page that is opened comes back when the one above it is closed.
  void ActivatePage(OptionPage& page);
  void DeactivatePage();
  OptionPage& page() const { return *pages_.back(); }

  // Changes a member of the save.
  template <class Value>
  void Change(Value save::Settings::* setting, std::type_identity_t<Value> value) {
    Value& stored = game.save.settings.*setting;
    if (stored == value) return;
    constexpr float kCalm = .5f;  // a slider on its way isn't written at every step
    stored = value;
    saveIn_ = kCalm;
  }

  void OnClickBack() override;
  void OnUpdate() override;

 protected:
  void SetUp() override;

 private:
  void ShowTitle();
  void Save();

  std::vector<engine::Ref<OptionPage>> pages_;  // the last is seen
  float saveIn_ = 0;                            // seconds; 0: nothing has changed
};

// Puts the screen into the game.
void AddOptionSettingScreen(state::Game& game, const field::Map& map);

}  // namespace screens
