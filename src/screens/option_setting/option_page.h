#pragma once

#include "engine/canvas/names.h"
#include "ui/tweens/tween_animation.h"

namespace screens {

// One of the pages of the settings. It fades in and out over the page below it.
class OptionPage : public engine::Component {
 public:
  const char* m_TitleId = nullptr;
  engine::Wired<engine::Object> m_Column{"m_Column"};
  engine::Wired<ui::TweenAnimation> m_Tweener{"m_Tweener"};
  std::function<void()> onClosed;  // called when the player leaves the page in any way

  void Open(const std::function<void()>& onFinish);
  void Close(const std::function<void()>& onFinish);  // also scrolls to the top, for the next time
};

// Adds a page that fills the room, and is hidden until it is opened.
OptionPage& AddOptionPage(engine::Object& room, const char* titleId);

}  // namespace screens
