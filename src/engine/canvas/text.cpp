#include "engine/canvas/text.h"

#include <algorithm>

#include "engine/canvas/atlas.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_group.h"
#include "engine/text/font.h"

namespace engine {

void Text::SetText(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  Changed();
}

void Text::SetStyle(const TextSettings& style) {
  if (style == style_) return;
  style_ = style;
  Changed();
}

void Text::SetLeastFontSize(float size) {
  leastSize_ = size;
  Changed();
}

void Text::Changed() {
  stale_ = true;
  SetAllDirty();
}

TextSettings Text::Settings(glm::vec2 extent) const {
  TextSettings settings = style_;
  settings.extent = extent;
  const Canvas* canvas = this->canvas();
  if (canvas != nullptr) settings.pixelsPerUnit = canvas->scaleFactor();
  return settings;
}

const TextLayout& Text::layout() const {
  const TextSettings settings = Settings(rect().size());
  if (stale_ || settings != laidOutFor_ || font_ != Font::generation()) {
    LayOutText(text_, settings, layout_);
    fullHeight_ = layout_.size.y;
    Shrink(settings);
    laidOutFor_ = settings;
    font_ = Font::generation();
    stale_ = false;
  }
  return layout_;
}

void Text::Shrink(TextSettings settings) const {
  const glm::vec2 room = settings.extent;
  if (leastSize_ <= 0 || room.x <= 0 || room.y <= 0) return;
  const auto fits = [&] {
    const float between = layout_.lines.front().height - settings.size;  // not needed below the last line
    return layout_.size.x <= room.x + 1 && layout_.size.y - between <= room.y;
  };
  while (settings.size > leastSize_ && !fits()) {
    settings.size = std::max(leastSize_, settings.size * .92f);
    LayOutText(text_, settings, layout_);
  }
}

float Text::Width(std::string_view text, const TextSettings& settings) const {
  if (text.empty()) return 0;
  TextSettings unwrapped = settings;
  unwrapped.wrap = false;
  return MeasureText(text, unwrapped).x;
}

float Text::preferredWidth() const { return Width(text_, Settings()); }
float Text::preferredHeight() const {
  layout();
  return fullHeight_;
}

bool Text::isWidthDrivenByLayout() const {
  const Object* parent = object().parent();
  if (parent == nullptr) return false;
  const auto* fitter = parent->Get<ContentFitter>();
  const auto* group = parent->Get<LayoutGroup>();
  return fitter != nullptr && fitter->fit(0) == ContentFitter::Fit::Preferred && group != nullptr &&
         group->controlsChild(0);
}

LayoutLength Text::LengthOn(int axis) const {
  return {.minimum = 0, .preferred = axis == 0 ? preferredWidth() : preferredHeight()};
}

std::shared_ptr<Texture> Text::texture() const { return Atlas::Current().texture(); }

void Text::OnPopulateMesh(Geometry& geometry) {
  constexpr float kSlant = .2f;
  const Area area = rect().area();
  const glm::vec2 origin(area.min.x, area.max.y);
  const std::uint32_t own = packedColour();
  for (const LaidOutCharacter& c : layout().characters) {
    const glm::vec2 pen = origin + c.pen;
    if (!c.visible) {
      geometry.AddQuad({pen, pen}, {}, own);
      continue;
    }
    const Atlas::Glyph& glyph = Atlas::Current().GlyphOf(c.glyph, c.pixels, c.bold);
    const Area place = Area::At(pen + glyph.offset * c.scale, glyph.size * c.scale);
    const std::uint32_t colour =
        c.coloured ? PackColour({glm::vec3(c.colour), c.colour.a * this->colour().a}) : own;
    geometry.AddQuad(place, glyph.uv, colour);
    if (c.italic) {
      Vertex* corners = &geometry.vertices[geometry.vertices.size() - 4];
      for (int i = 0; i < 4; ++i) corners[i].position.x += (corners[i].position.y - pen.y) * kSlant;
    }
  }
}

}  // namespace engine
