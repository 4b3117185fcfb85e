#include "devtools/menu/plate.h"

#include "ui/theme/parts.h"

namespace devtools {

namespace theme = ui::theme;

engine::Text& AddPlate(engine::Object& parent, const std::string& name, engine::TextAnchor anchor) {
  engine::Image& sheet = theme::AddArea(parent, name, {}, theme::Rgb(0x1D2A33, .8f), 0);
  sheet.SetTakesHits(false);
  engine::Text& text =
      theme::AddText(sheet.object(), "Text", "", theme::kLeastSize, theme::kOnColour, anchor);
  text.rect().Fill(4, 0, 4, 0);
  return text;
}

engine::Rect& SheetOf(const engine::Text& plate) { return engine::RectOf(*plate.object().parent()); }

}  // namespace devtools
