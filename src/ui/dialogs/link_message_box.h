#pragma once

#include "ui/dialogs/message_box.h"
#include "ui/text/text_tag.h"

namespace App::UI {

// With a text of the server that holds pictures and links, which open in the browser. The window stays open
// meanwhile.
class LinkMessageBox : public MessageBoxOf<LinkMessageBox> {
 public:
  static constexpr DialogKind kKind{
      .name = "LinkMessageBox", .backKey = DialogKind::BackKey::Answered, .locksWhileMoving = true};
  static const Parameter DEFAULT_PARAMETER;  // the largest

  // -- Parts of the template
  engine::Wired<engine::Object> m_ContentBase{"m_ContentBase"};

 private:
  void ShowMessage(const std::string& message) override;
  void AddPiece(const TextTag::SplitData& piece);
  void AddText(const std::string& text);
  void AddLink(const std::string& label, OnClick onClick);
  void AddPicture(const std::string& address, OnClick onClick = nullptr);
};

}  // namespace App::UI
