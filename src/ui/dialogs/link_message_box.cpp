#include "ui/dialogs/link_message_box.h"

#include "ui/dialogs/link_text.h"

namespace ui {

const LinkMessageBox::Parameter LinkMessageBox::kDefault{.windowSize = WindowType::XXLarge};

void LinkMessageBox::ShowMessage(const std::string& message) { AddLinkText(*m_ContentBase, message); }

}  // namespace ui
