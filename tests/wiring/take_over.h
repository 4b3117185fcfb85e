#pragma once

#include <string>

#include "engine/canvas/input_field.h"
#include "tests/wiring/whole_game.h"

namespace wiring {

inline void RunUntilTitle(WholeGame& game) {
  game.RunUntil([&] {
    // On the settings, the result may have come just before the player stopped waiting for it.
    const std::string& screen = game.flow().sequenceName();
    if (screen == "Loading" || (screen == "OptionSetting" && game.CanPress())) game.Press();
    return game.IsOpen("Title");
  });
}

// Enters the name and the code of a player on another device, on the title. The next press sends them.
inline void EnterCode(WholeGame& game, const std::string& name, const std::string& code) {
  for (auto* button : ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>()) {
    if (button->object().parent()->name == "TITLE_TAKE_OVER") button->Click();
  }
  std::vector<engine::InputField*> inputs;
  game.RunUntil([&] {
    inputs = game.InWindows<engine::InputField>();
    return inputs.size() == 2 && !ui::BackKey::instance()->isLocked();
  });
  inputs[0]->Set(name);
  inputs[1]->Set(code);
}

}  // namespace wiring
