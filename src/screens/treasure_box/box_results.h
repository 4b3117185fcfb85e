#pragma once

#include "state/game/items/reward_work.h"
#include "ui/items/reward_icon.h"
#include "ui/tweens/tweens.h"

namespace screens {

// What has come out of a box, four to a row. A tap on one tells more.
class BoxResults : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Object> m_Content{"m_Content"};

  using Reward = std::shared_ptr<const state::RewardWork>;
  void Begin(int count);  // how many there will be, in place of those before
  void Add(const Reward& reward, bool pops);

  std::function<void(const Reward&)> onClickIcon;

 private:
  engine::Ref<engine::Object> row_;
  int count_ = 0, shown_ = 0;
};

BoxResults& AddBoxResults(engine::Object& parent);

}  // namespace screens
