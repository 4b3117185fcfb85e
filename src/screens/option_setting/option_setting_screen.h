#pragma once

#include "save/player_save.h"
#include "save/settings.h"
#include "screens/kit/screen.h"
#include "screens/option_setting/option_page.h"
#include "state/game/game.h"

namespace screens {

// Shows the player's settings, help, and the functions for the account. Every change takes effect
// immediately, and is saved a moment later, because the game may be closed on any page.
class OptionSettingScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<OptionPage> m_MainPage{"m_MainPage"};

  // Open a page above the current one, and return from it.
  void ActivatePage(OptionPage& page);
  void DeactivatePage();
  OptionPage& page() const { return *pages_.back(); }

  // Changes a setting.
  template <class Value>
  void Change(Value save::SettingValues::* setting, std::type_identity_t<Value> value) {
    Value& stored = game.save.settings.*setting;
    if (stored == value) return;
    constexpr float kCalm = .5f;  // seconds; avoids saving at every step of a slider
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

  std::vector<engine::Ref<OptionPage>> pages_;  // open pages; the last one is visible
  float saveIn_ = 0;                            // seconds until the changes are saved; 0: no changes
};

void AddOptionSettingScreen(state::Game& game, const field::Map& map);

}  // namespace screens
