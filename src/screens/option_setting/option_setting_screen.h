#pragma once

#include "save/user_data.h"
#include "screens/kit/screen.h"
#include "screens/option_setting/option_page.h"

namespace App::Sequence {

// The player's settings, help, and what concerns the account. Every change works at once; the save is written
// when the player leaves.
class OptionSettingScreen : public Screen {
 public:
  // -- Parts of the template
  engine::Wired<OptionPage> m_MainPage{"m_MainPage"};

  // A page that is opened comes back when the one above it is closed.
  void ActivatePage(OptionPage& page);
  void DeactivatePage();
  OptionPage& page() const { return *m_Pages.back(); }

  // Changes a member of the save.
  template <class Value>
  void Change(Value Work::UserData::*setting, std::type_identity_t<Value> value) {
    Value& stored = Work::UserData::instance().*setting;
    if (stored == value) return;
    stored = value;
    m_IsDirty = true;
  }

  void OnClickBack() override;

 protected:
  bool IsReady() override { return true; }
  void SetUp() override;

 private:
  void ShowTitle();

  std::vector<engine::Ref<OptionPage>> m_Pages;  // the last is seen
  bool m_IsDirty = false;
};

// Puts the screen into the game.
void AddOptionSettingScreen();

}  // namespace App::Sequence
