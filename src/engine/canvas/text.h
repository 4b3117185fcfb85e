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
  Text() { role = Role::Ink; }

  const std::string& text() const { return text_; }
  void SetText(std::string text);

  // Size, style, wrapping and line spacing. Extent, scale and colour come from the rectangle, the canvas and
  // the graphic.
  const TextSettings& style() const { return style_; }
  void SetStyle(const TextSettings& style);
  float fontSize() const { return style_.size; }
  void SetFontSize(float size) { Restyle(&TextSettings::size, size); }
  void SetAnchor(TextAnchor anchor) { Restyle(&TextSettings::anchor, anchor); }
  // Lets a text that doesn't fit its rectangle shrink down to this font size. With 0, it overflows.
  void SetLeastFontSize(float size);
  void SetWrap(bool wrap) { Restyle(&TextSettings::wrap, wrap); }

  // Returns the current layout. The first character of each line is an index into the source, in code points.
  const TextLayout& layout() const;
  float preferredWidth() const;
  float preferredHeight() const;  // height at the current width and the full font size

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
  mutable float fullHeight_ = 0;  // height before the text was shrunk
  mutable TextSettings laidOutFor_;
  mutable int font_ = 0;
  mutable bool stale_ = true;
};

}  // namespace engine
