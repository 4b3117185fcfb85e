#include "screens/kit/screen_view.h"

#include "engine/canvas/canvas_group.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using ui::SoundSetting;

void ScreenView::ChangeHolds(int change) {
  holds_ += change;
  m_CanvasGroup->SetTakesHits(isOpen_ && !isHeld());
}

void ScreenView::SetOpen(bool isOpen) {
  if (std::exchange(isOpen_, isOpen) == isOpen) return;  // a view that was never open closes without a sound
  ChangeHolds(0);
  const bool isMenu = static_cast<bool>(m_TextTitle);  // the home screen has no title bar, and no sound
  if (isMenu) SoundSetting::PlaySound(isOpen ? SoundSetting::Type::Open : SoundSetting::Type::Close);
}

}  // namespace screens
