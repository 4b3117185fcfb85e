#pragma once

#include <functional>

#include "state/game/items/reward_work.h"
#include "ui/items/reward_icon.h"

namespace ui {

// What stands below a name.
struct LineNote {
  std::string words{};
  bool isWarning = false;
};

// A thing with its picture, its name and how many there are. Without another note it says what went wrong
// with it.
void AddRewardLine(engine::Object& column, const state::RewardWork& reward, std::function<void()> onClick,
                   LineNote note = {});

}  // namespace ui
