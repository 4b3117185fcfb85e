#pragma once

#include <algorithm>

#include "engine/text/rich_text.h"
#include "engine/text/text_measure.h"
#include "engine/unicode/utf8.h"

namespace engine {

// A label for tests of text rules. All characters have the same width, and mark-up has none.
class EqualWidthLabel : public TextMeasure {
 public:
  explicit EqualWidthLabel(float rectWidth, float characterWidth = 1)
      : rectWidth_(rectWidth), characterWidth_(characterWidth) {}

  TextAnchor anchored = TextAnchor::UpperLeft;
  bool rich = true;
  bool drivenByLayout = false;

  TextSettings Settings(glm::vec2 extent = {0, 0}) const override {
    TextSettings settings;
    settings.anchor = anchored;
    settings.richText = rich;
    settings.extent = extent;
    return settings;
  }
  float Width(std::string_view text, const TextSettings& settings) const override {
    const std::u32string source = DecodeUtf8(text);
    std::vector<LaidOutCharacter> characters(source.size());
    std::vector<float> sizes(source.size());
    if (settings.richText) ReadRichText(source, characters, sizes);
    int longest = 0;
    for (std::size_t i = 0, count = 0; i < source.size(); ++i) {
      count = source[i] == U'\n' ? 0 : count + !characters[i].markup;
      longest = std::max<int>(longest, count);
    }
    return longest * characterWidth_;
  }
  float rectWidth() const override { return rectWidth_; }
  TextAnchor anchor() const override { return anchored; }
  bool richText() const override { return rich; }
  void SetRichText(bool richText) override { rich = richText; }
  bool isWidthDrivenByLayout() const override { return drivenByLayout; }

 private:
  float rectWidth_, characterWidth_;
};

}  // namespace engine
