#pragma once

#include "ui/tweens/tween_animation.h"

namespace ui {

// Locks the back key until a tween has finished, then calls the action. Without a tween, calls it
// immediately. Don't stop or skip the tween: neither counts as finishing, and the key would stay locked.
void LockBackKeyUntilFinished(TweenAnimation* tween, std::function<void()> action);

// Opens a window by playing all its tweens forward, and closes it by playing them backward.
//   closed ── Open ──▶ opening ── main tween ends ──▶ open ── Close ──▶ closing ── main tween ends ──▶ closed
class TweenWindow : public engine::Component {
 public:
  bool m_StartsClosed = true;
  engine::Ref<TweenAnimation> m_MainTweener;  // opening and closing end with it; by default the first tween
  std::vector<engine::Ref<TweenAnimation>> m_Tweeners;
  std::vector<engine::Ref<engine::Object>> m_HiddenWhilePlaying;
  engine::Event<> onBeginOpen, onBeginClose, onOpened, onClosed;

  // `onFinish` is called when the main tween finishes, even if Close has interrupted the opening.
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
