#pragma once

#include "engine/canvas/names.h"
#include "ui/roots/back_key.h"

namespace ui {

// An invisible button over the whole screen. A tap or the back key closes it; with `isBlock` it blocks both
// until Hide. At most one is shown at a time.
class TouchBlock : public engine::Component {
 public:
  engine::Wired<engine::Button> m_Button{"m_Button"};  // its click calls OnClickClose

  // Shows a new block, after closing an earlier one.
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

// Adds the template of TouchBlock to the catalogue. Call it once, at start-up.
void AddTouchBlockTemplate();

}  // namespace ui
