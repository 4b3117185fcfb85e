#include "ui/widgets/letter_spacing.h"

#include "engine/canvas/text.h"

namespace ui {

using engine::Text;

void TextLetterSpacing::SetSpacing(float spacing) {
  if (std::exchange(spacing_, spacing) == spacing) return;
  if (auto* text = object().Get<Text>()) text->SetDirty();
}

void TextLetterSpacing::Modify(engine::Geometry& geometry) {
  const auto* text = object().Get<Text>();
  if (text == nullptr || spacing_ == 0) return;
  const engine::TextLayout& layout = text->layout();
  const float step = spacing_ * text->fontSize() / 100;
  const float alignment = engine::PivotOf(text->anchor()).x;
  const auto isLetter = [&](std::size_t i) {
    return !layout.characters[i].markup && layout.source[i] != U'\n';
  };
  for (std::size_t line = 0; line < layout.lines.size(); ++line) {
    const std::size_t first = layout.lines[line].first;
    const std::size_t end =
        line + 1 < layout.lines.size() ? layout.lines[line + 1].first : layout.characters.size();
    int letters = 0;
    for (std::size_t i = first; i < end; ++i) letters += isLetter(i);
    float by = -alignment * step * std::max(0, letters - 1);
    for (std::size_t i = first; i < end; ++i) {
      if (!isLetter(i)) continue;
      for (int corner = 0; corner < 4; ++corner) geometry.vertices[i * 4 + corner].position.x += by;
      by += step;
    }
  }
}

}  // namespace ui
