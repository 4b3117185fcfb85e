#pragma once

#include "engine/canvas/names.h"
#include "ui/roots/back_key.h"

namespace ui {

// A button over the whole screen, loaded when asked for. It is closed by a tap or the back key, or holds both
// off until Hide. At most one is shown.
class TouchBlock : public engine::Component {
 public:
  engine::Wired<engine::Button> m_Button{"m_Button"};  // a click of it calls OnClickClose

  // Closes the one that is shown, first.
  static void Show(std::function<void()> onClosed, bool isBlock = false);
  static void Hide();

  void Setup(std::function<void()> onClosed, bool isBlock);
  void OnClickClose();

  void OnDestroy() override;

 private:
  static inline engine::Ref<TouchBlock> instance_;

  bool decided_ = false;
  bool isBlock_ = false;
  std::function<void()> onClosed_;
  std::shared_ptr<void> lock_;
};

// Puts it into the catalogue. Once, at start-up.
void AddTouchBlockTemplate();

}  // namespace ui
