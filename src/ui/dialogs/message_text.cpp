#include "ui/dialogs/message_text.h"

#include <algorithm>

#include "engine/canvas/text.h"
#include "ui/text/text_tag.h"

namespace ui {

namespace {

// Marks a label that has shown a long, left-aligned paragraph, and stores the alignment for its short texts.
struct Paragraph : engine::Component {
  engine::TextAnchor ownAnchor{};
};

}  // namespace

void ShowPlain(engine::Text& label, const std::string& text) {
  label.SetText(text);
  const auto cut = std::ssize(label.layout().lines) - 1 - std::ranges::count(text, '\n');
  const auto* paragraph = label.object().Get<Paragraph>();
  if (cut > 3) {
    if (paragraph == nullptr) label.object().Add<Paragraph>().ownAnchor = label.anchor();
    label.SetAnchor(engine::TextAnchor::MiddleLeft);
  } else if (paragraph != nullptr) {
    label.SetAnchor(paragraph->ownAnchor);
  }
}
void ShowMarkedUp(engine::Text& label, const std::string& text) {
  ShowPlain(label, TextTag::Replace(label, text));
}

}  // namespace ui
