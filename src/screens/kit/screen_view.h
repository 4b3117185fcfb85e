#pragma once

#include "engine/canvas/names.h"
#include "ui/text/localize.h"

namespace screens {

// What a screen shows: a sheet on the interface's main layer. The screen takes it along.
class ScreenView : public engine::Component {
 public:
  engine::Wired<engine::CanvasGroup> m_CanvasGroup{"m_CanvasGroup"};
  engine::Ref<ui::Localize> m_TextTitle;  // of the title bar, for screens with several pages

  void Open() { SetOpen(true); }
  void Close() { SetOpen(false); }

  // Nothing is touched unless the view is open, nor while anybody holds it.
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
