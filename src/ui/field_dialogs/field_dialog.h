#pragma once

#include "ui/dialogs/dialog.h"

namespace ui {

constexpr DialogKind FieldDialogKind(const char* name, bool offers = false) {
  return {.name = name, .locksWhileMoving = true, .offers = offers};
}

// Base of the windows that open over the map during play. Only one of each kind is open at a time: a second
// request replaces the content of the open window, and the first caller gets no answer.
class FieldDialog : public Dialog {
 public:
  using OnClick = std::function<void()>;

 protected:
  using Dialog::Dialog;

  // Returns the window to fill, or null if another request has already filled it in this frame.
  template <class Window>
  static Window* Request() {
    Window* open = FindOpen<Window>();
    if (open == nullptr) return &Make<Window>();
    return open->isNew() ? nullptr : open;
  }
  // Open and Answer play the sounds of the map's windows.
  void Open();
  void Answer(const OnClick& callback);

 private:
  bool isNew() const { return frame_ == engine::Engine::Current().clock().frame; }
  std::uint64_t frame_ = engine::Engine::Current().clock().frame;  // frame in which the window was made
};

}  // namespace ui
