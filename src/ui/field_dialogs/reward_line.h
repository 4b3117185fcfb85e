#pragma once

#include <functional>

#include "state/game/items/reward_work.h"
#include "ui/items/reward_icon.h"

namespace ui {

// A small text below the name of a reward.
struct LineNote {
  std::string words{};
  bool isWarning = false;
};

// Adds a line with the picture, the name and the number of a thing. If `note` is empty and the thing couldn't
// be received, the line explains why.
void AddRewardLine(engine::Object& column, const state::RewardWork& reward, std::function<void()> onClick,
                   LineNote note = {});

}  // namespace ui
