#pragma once

#include "state/game/items/reward_work.h"
#include "ui/widgets/game_picture.h"

namespace ui {

// The picture of a thing on the background colour of its kind.
class RewardIcon : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Image> m_ImageBackground{"m_ImageBackground"};
  engine::Wired<engine::Image> m_ImageIcon{"m_ImageIcon"};  // the picture of a thing that isn't an item
  engine::Wired<GamePicture> m_RawImageIcon{"m_RawImageIcon"};
  engine::Wired<engine::Object> m_IsNewImage{"m_IsNewImage"};
  engine::Wired<engine::Object> m_Slots{"m_Slots"};  // a row of slots for orbs
  engine::Ref<engine::Object> m_Sparkles;  // only on a large icon, which also has a more detailed picture

  // `isActive` is false for a thing that can't be used here, which is shown darker.
  void Set(const state::RewardWork& reward, bool isActive = true);
};

RewardIcon& AddRewardIcon(engine::Object& parent, float size);

}  // namespace ui
