#pragma once

#include <functional>

#include "state/game/items/reward_work.h"
#include "ui/items/reward_icon.h"

namespace ui {

// A thing with its picture, its name, how many there are, and what went wrong with it.
void AddRewardLine(engine::Object& column, const state::RewardWork& reward, std::function<void()> onClick);

}  // namespace ui
