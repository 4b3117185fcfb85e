#pragma once

#include "engine/text/text_measure.h"

namespace ui::TextTagInternal {

// Measures lines of text with the settings that a label had when the ruler was created.
struct LabelRuler {
  explicit LabelRuler(const engine::TextMeasure& label)
      : label(label),
        settings(label.Settings()),
        alignment(engine::PivotOf(label.anchor()).x),
        room(label.rectWidth()),
        space(Width(" ")),
        followsText(label.isWidthDrivenByLayout()) {}

  float Width(std::string_view line) const { return line.empty() ? 0 : label.Width(line, settings); }

  const engine::TextMeasure& label;
  const engine::TextSettings settings;
  const float alignment;   // 0 left, ½ centre, 1 right
  const float room;        // the label's width
  const float space;       // the width of a space
  const bool followsText;  // the label becomes as wide as its text
};

}  // namespace ui::TextTagInternal
