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
  bool m_IsLarge = false;  // shows the detailed picture

  void Set(const state::RewardWork& reward);
};

RewardIcon& AddRewardIcon(engine::Object& parent, float size);

}  // namespace ui
