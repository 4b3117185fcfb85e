#pragma once

#include <string_view>

#include "engine/text/text_settings.h"

namespace engine {

// The functions of a label that the rules for mark-up, word wrap and clipping need. Tests implement them with
// characters of equal width. The label on a canvas is engine::Text.
class TextMeasure {
 public:
  virtual ~TextMeasure() = default;

  // Returns the label's current settings for a rectangle of this extent.
  virtual TextSettings Settings(glm::vec2 extent = {0, 0}) const = 0;
  // Returns the width of the longest line without wrapping, in units of the canvas.
  virtual float Width(std::string_view text, const TextSettings& settings) const = 0;

  virtual float rectWidth() const = 0;
  virtual TextAnchor anchor() const = 0;
  virtual bool richText() const = 0;
  virtual void SetRichText(bool richText) = 0;
  // Whether the label's width follows its text, because a layout above it fits itself to its content.
  virtual bool isWidthDrivenByLayout() const = 0;
};

}  // namespace engine
