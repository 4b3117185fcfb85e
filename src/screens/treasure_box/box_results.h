#pragma once

#include "state/game/items/reward_work.h"
#include "ui/items/reward_icon.h"
#include "ui/tweens/tweens.h"

namespace screens {

// Shows the contents of a box, four in a row. A tap on one of them shows its details.
class BoxResults : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Object> m_Content{"m_Content"};

  using Reward = std::shared_ptr<const state::RewardWork>;
  void Begin(int count);  // removes the old contents, and makes room for this many
  // Adds a part of the contents, which grows for this time. 0: it is there at once.
  void Add(const Reward& reward, float popTime);

  std::function<void(const Reward&)> onClickIcon;

 private:
  engine::Ref<engine::Object> row_;
  int count_ = 0, shown_ = 0;
};

BoxResults& AddBoxResults(engine::Object& parent);

}  // namespace screens
