#pragma once

#include <string>

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_measure.h"

namespace engine {

// A label. Its geometry has one quad for each character of the source text, mark-up and line feeds included.
class Text : public Graphic, public LayoutSource, public TextMeasure {
 public:
  const std::string& text() const { return text_; }
  void SetText(std::string text);

  // Size, style, wrapping, line spacing. Extent, scale and colour come from the rectangle, the canvas and the
  // graphic.
  const TextSettings& style() const { return style_; }
  void SetStyle(const TextSettings& style);
  float fontSize() const { return style_.size; }
  void SetFontSize(float size) { Restyle(&TextSettings::size, size); }
  void SetAnchor(TextAnchor anchor) { Restyle(&TextSettings::anchor, anchor); }
  // A text that doesn't fit its rectangle is drawn smaller, down to this size. 0: it runs over.
  void SetLeastFontSize(float size);
  void SetWrap(bool wrap) { Restyle(&TextSettings::wrap, wrap); }

  // The text as it is laid out now. Lines tell the first character of each, in code points of the source.
  const TextLayout& layout() const;
  float preferredWidth() const;
  float preferredHeight() const;  // at the present width, in full size

  TextSettings Settings(glm::vec2 extent = {0, 0}) const override;
  float Width(std::string_view text, const TextSettings& settings) const override;
  float rectWidth() const override { return rect().size().x; }
  TextAnchor anchor() const override { return style_.anchor; }
  bool richText() const override { return style_.richText; }
  void SetRichText(bool richText) override { Restyle(&TextSettings::richText, richText); }
  bool isWidthDrivenByLayout() const override;

  void OnPopulateMesh(Geometry& geometry) override;
  std::shared_ptr<Texture> texture() const override;
  LayoutLength LengthOn(int axis) const override;

 protected:
  bool standsOnPixels() const override { return true; }

 private:
  template <class T>
  void Restyle(T TextSettings::* part, T value) {
    TextSettings style = style_;
    style.*part = value;
    SetStyle(style);
  }
  void Changed();
  void Shrink(TextSettings settings) const;

  std::string text_;
  TextSettings style_;
  float leastSize_ = 0;
  mutable TextLayout layout_;
  mutable float fullHeight_ = 0;  // before it had to shrink
  mutable TextSettings laidOutFor_;
  mutable int font_ = 0;
  mutable bool stale_ = true;
};

}  // namespace engine
