#pragma once

#include "ui/dialogs/message_box.h"

namespace ui {

// With a text of the server that holds pictures and links, which open in the browser. The window stays open
// meanwhile.
class LinkMessageBox : public MessageBoxOf<LinkMessageBox> {
 public:
  static constexpr DialogKind kKind{.name = "LinkMessageBox", .locksWhileMoving = true};
  static const Parameter kDefault;  // the largest

  // -- Parts of the template
  engine::Wired<engine::Object> m_ContentBase{"m_ContentBase"};

 private:
  void ShowMessage(const std::string& message) override;
};

}  // namespace ui
