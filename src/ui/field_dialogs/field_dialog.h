#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

constexpr DialogKind FieldDialogKind(const char* name, bool offers = false) {
  return {.name = name, .locksWhileMoving = true, .offers = offers};
}

// Base of the windows that come up over the map while the player is busy there. Of each kind there is one at
// a time: whoever asks for another fills the open one anew, and those who asked before are not answered.
class FieldDialog : public Dialog {
 public:
  using OnClick = std::function<void()>;

 protected:
  using Dialog::Dialog;

  // The window to fill. None where another request of the same frame has it.
  template <class Window>
  static Window* Request() {
    Window* open = FindOpen<Window>();
    if (open == nullptr) return &Make<Window>();
    return open->isNew() ? nullptr : open;
  }
  // Open and Answer make the sounds of the map's windows.
  void Open();
  void Answer(const OnClick& callback);

 private:
  bool isNew() const { return frame_ == engine::Engine::Current().clock().frame; }
  std::uint64_t frame_ = engine::Engine::Current().clock().frame;  // in which it was made
};

}  // namespace ui
