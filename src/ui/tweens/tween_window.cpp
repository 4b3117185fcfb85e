#include "ui/tweens/tween_window.h"

#include <algorithm>

#include "framework/objects/call.h"
#include "ui/roots/back_key.h"

namespace ui {

void LockBackKeyUntilFinished(TweenAnimation* tween, std::function<void()> action) {
  if (tween == nullptr) return framework::Call(action);
  // Shared, because an event copies its listeners: all copies must release the lock at the same time.
  const auto lock = std::make_shared<std::shared_ptr<void>>(BackKey::Hold());
  tween->OnceFinished([lock, action = std::move(action)] {
    *lock = nullptr;
    framework::Call(action);
  });
}

void TweenWindow::OnCreate() {
  if (!m_StartsClosed) return;
  for (const auto& tween : m_Tweeners) {
    if (!tween) continue;
    tween->m_ShowsStart = false;
    tween->ReflectStart();
  }
}

void TweenWindow::Initialize() {
  if (std::exchange(isInitialized_, true)) return;
  if (m_MainTweener) {
    if (std::ranges::find(m_Tweeners, m_MainTweener) == m_Tweeners.end()) {
      m_Tweeners.push_back(m_MainTweener);
    }
  } else if (!m_Tweeners.empty()) {
    m_MainTweener = m_Tweeners.front();
  }
}

void TweenWindow::Open(std::function<void()> onFinish) {
  Initialize();
  onBeginOpen.Raise();
  Play(false, &TweenWindow::onOpened, std::move(onFinish));
}

void TweenWindow::Close(std::function<void()> onFinish) {
  Initialize();
  onBeginClose.Raise();
  Play(true, &TweenWindow::onClosed, std::move(onFinish));
}

void TweenWindow::Play(bool isReverse, engine::Event<> TweenWindow::* done, std::function<void()> onFinish) {
  for (const auto& tween : m_Tweeners) {
    if (tween) tween->Begin(isReverse);
  }
  SetOthersActive(false);
  const auto finish = [this, done, onFinish = std::move(onFinish)] {
    SetOthersActive(true);
    (this->*done).Raise();
    framework::Call(onFinish);
  };
  LockBackKeyUntilFinished(m_MainTweener.get(), framework::WhileAlive(*this, finish));
}

void TweenWindow::SetOthersActive(bool active) {
  for (const auto& other : m_HiddenWhilePlaying) {
    if (other) other->SetActive(active);
  }
}

void TweenerSetActive::OnCreate() {
  TweenAnimation* tween = object().Get<TweenAnimation>();
  if (tween == nullptr) return engine::Destroy(*this);
  // Fixed listeners, because OnceFinished removes all others.
  tween->onBegin.AddFixed([tween] { tween->object().SetActive(true); });
  tween->onFinish.AddFixed([tween] {
    if (tween->m_IsReverse) tween->object().SetActive(false);
  });
}

}  // namespace ui
