#pragma once

#include "engine/canvas/names.h"
#include "ui/tweens/tween_animation.h"

namespace screens {

// The settings are spread over several such pages. One comes and goes over the one below it.
class OptionPage : public engine::Component {
 public:
  const char* m_TitleId = nullptr;
  engine::Wired<engine::Object> m_Column{"m_Column"};
  engine::Wired<ui::TweenAnimation> m_Tweener{"m_Tweener"};
  std::function<void()> onClosed;  // whichever way the player went back

  void Open(const std::function<void()>& onFinish);
  void Close(const std::function<void()>& onFinish);  // seen from the top the next time
};

// Fills the room; hidden until it is opened.
OptionPage& AddOptionPage(engine::Object& room, const char* titleId);

}  // namespace screens
