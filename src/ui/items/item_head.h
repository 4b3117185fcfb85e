#pragma once

#include "engine/canvas/names.h"
#include "ui/items/reward_icon.h"

namespace ui {

class DialogFrame;

// The upper part of a window about one thing: its picture, name and description.
struct ItemHead {
  engine::Ref<RewardIcon> icon;
  engine::Ref<engine::Text> name, parameter, description;

  void Show(const state::RewardWork& thing) const;
};
ItemHead AddItemHead(DialogFrame& frame, float pictureSize);
engine::Text& AddCountBeside(RewardIcon& icon);

}  // namespace ui
