#pragma once

#include "state/game/items/reward_work.h"
#include "ui/widgets/game_picture.h"

namespace ui {

// The picture of something that players own, on the colour of its kind.
class RewardIcon : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Image> m_ImageBackground{"m_ImageBackground"};
  engine::Wired<engine::Image> m_ImageIcon{"m_ImageIcon"};  // of what is no item
  engine::Wired<GamePicture> m_RawImageIcon{"m_RawImageIcon"};
  engine::Wired<engine::Object> m_IsNewImage{"m_IsNewImage"};
  engine::Wired<engine::Object> m_Slots{"m_Slots"};  // a strip of them, for orbs
  engine::Ref<engine::Object> m_Sparkles;            // of a large one, which shows the detailed picture

  // A thing that is of no use here is darker.
  void Set(const state::RewardWork& reward, bool isActive = true);
};

RewardIcon& AddRewardIcon(engine::Object& parent, float size);

}  // namespace ui
