#include "screens/kit/screen_view.h"

#include <algorithm>

#include "engine/canvas/canvas_group.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using ui::SoundSetting;

void ScreenView::OnCreate() {
  for (const auto& tween : m_TweenerArray) {
    tween->m_ReflectValueWithStart = false;
    tween->ReflectStart();
  }
  OnUpdate();
}

void ScreenView::OnUpdate() { m_CanvasGroup->SetTakesHits(!m_Close && !isHeld() && !IsMoving()); }

void ScreenView::ChangeHolds(int change) {
  m_Holds += change;
  OnUpdate();
}

void ScreenView::Open() {
  m_Close = false;
  Play(false);
  if (isMenu()) SoundSetting::PlaySound(SoundSetting::Type::Open);
}

void ScreenView::Close(bool moves) {
  if (std::exchange(m_Close, true)) return;  // it was never seen
  if (moves) {
    Play(true);
  } else {
    OnUpdate();
  }
  if (isMenu()) SoundSetting::PlaySound(SoundSetting::Type::Close);
}

void ScreenView::Play(bool isReverse) {
  for (const auto& tween : m_TweenerArray) tween->Begin(isReverse);
  OnUpdate();
}

bool ScreenView::IsMoving() const {
  return std::ranges::any_of(m_TweenerArray, [](const auto& tween) { return tween->isPlay(); });
}

}  // namespace screens
