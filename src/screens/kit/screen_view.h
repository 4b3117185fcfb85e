#pragma once

#include <vector>

#include "engine/canvas/names.h"
#include "ui/text/localize.h"
#include "ui/tweens/tween_animation.h"

namespace screens {

// What a screen shows: a sheet on the interface's main layer that comes and goes with its tweens. The screen
// takes it along.
class ScreenView : public engine::Component {
 public:
  engine::Wired<engine::CanvasGroup> m_CanvasGroup{"m_CanvasGroup"};
  std::vector<engine::Ref<ui::TweenAnimation>> m_TweenerArray;  // none: it comes and goes at once
  engine::Ref<ui::Localize> m_TextTitle;  // of the title bar, for screens with several pages

  void Open();
  void Close(bool moves = true);  // else it stays in sight until it is covered
  bool IsClosed() const { return m_Close && !IsMoving(); }

  // Nothing is touched while the view comes or goes, nor while anybody holds it.
  void Hold() { ChangeHolds(1); }
  void Release() { ChangeHolds(-1); }
  bool isHeld() const { return m_Holds > 0; }

  void OnCreate() override;
  void OnUpdate() override;

 private:
  bool isMenu() const { return static_cast<bool>(m_TextTitle); }  // is heard; the map comes back silently
  void ChangeHolds(int change);
  void Play(bool isReverse);
  bool IsMoving() const;

  bool m_Close = true;
  int m_Holds = 0;
};

}  // namespace screens
