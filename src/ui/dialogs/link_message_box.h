#pragma once

#include "ui/dialogs/message_box.h"

namespace ui {

// A message from the server with pictures and links. The links open in the browser, and the window stays
// open.
class LinkMessageBox : public MessageBoxOf<LinkMessageBox> {
 public:
  static constexpr DialogKind kKind{.name = "LinkMessageBox", .locksWhileMoving = true};
  static const Parameter kDefault;  // opens a window of the largest size

  // -- Parts of the template
  engine::Wired<engine::Object> m_ContentBase{"m_ContentBase"};

 private:
  void ShowMessage(const std::string& message) override;
};

}  // namespace ui
