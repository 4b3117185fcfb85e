#pragma once

#include "engine/canvas/names.h"
#include "ui/text/localize.h"

namespace screens {

// The visible part of a screen, on the main layer of the interface. The screen destroys it when it ends.
class ScreenView : public engine::Component {
 public:
  engine::Wired<engine::CanvasGroup> m_CanvasGroup{"m_CanvasGroup"};
  engine::Ref<ui::Localize> m_TextTitle;  // text of the title bar, for screens with several pages

  void Open() { SetOpen(true); }
  void Close() { SetOpen(false); }

  // The view takes touches only while it is open, and while it isn't held.
  void Hold() { ChangeHolds(1); }
  void Release() { ChangeHolds(-1); }
  bool isHeld() const { return holds_ > 0; }

  void OnCreate() override { ChangeHolds(0); }

 private:
  void SetOpen(bool isOpen);
  void ChangeHolds(int change);

  bool isOpen_ = false;
  int holds_ = 0;
};

}  // namespace screens
