#pragma once

#include "ui/tweens/tween_animation.h"

namespace ui {

// Holds the back key off until a tween has finished, then runs the action. Without a tween it runs at once.
// The tween must finish in the direction it was begun in, or the key stays locked as long as it lives.
void LockBackKeyUntilFinished(TweenAnimation* tween, std::function<void()> action);

// Opens a window by playing all its tweens forward, and closes it by playing them backward.
//   closed ── Open ──▶ opening ── main tween ends ──▶ open ── Close ──▶ closing ── main tween ends ──▶ closed
class TweenWindow : public engine::Component {
 public:
  bool m_StartsClosed = true;
  engine::Ref<TweenAnimation> m_MainTweener;  // whose end ends the opening or closing; else the first of all
  std::vector<engine::Ref<TweenAnimation>> m_Tweeners;
  std::vector<engine::Ref<engine::Object>> m_HiddenWhilePlaying;
  engine::Event<> onBeginOpen, onBeginClose, onOpened, onClosed;

  // An opening that is overtaken by a closing still gets its answer, with the same end.
  void Open(std::function<void()> onFinish = nullptr);
  void Close(std::function<void()> onFinish = nullptr);

  void OnCreate() override;

 private:
  void Initialize();
  void Play(bool isReverse, engine::Event<> TweenWindow::* done, std::function<void()> onFinish);
  void SetOthersActive(bool active);

  bool isInitialized_ = false;
};

// Shows its object when the tween on it begins, and hides it when the tween has played backward.
class TweenerSetActive : public engine::Component {
 public:
  void OnCreate() override;
};

}  // namespace ui
