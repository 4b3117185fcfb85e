/*
 * Adds the rim by rebuilding the geometry of the label: coloured copies first, then the letters
 * themselves. A new colour only marks the text as dirty.
 */
#include "ui/widgets/text_outline.h"

#include <utility>

#include "engine/canvas/text.h"

namespace ui {

void TextOutline::SetColour(const glm::vec4& colour) {
  // Stores the new colour and compares the former one, so setting the same colour again causes no
  // rebuild.
  if (std::exchange(colour_, colour) == colour) return;
  if (auto* text = object().Get<engine::Text>()) text->SetDirty();
}

// Draws the letters four more times below themselves, shifted diagonally in each direction.
void TextOutline::Modify(engine::Geometry& geometry) {
  constexpr float kWidth = .07f;  // share of the font size
  const auto* text = object().Get<engine::Text>();
  if (text == nullptr) return;
  const float width = kWidth * text->fontSize();
  // Empties the geometry, so that the copies come first and the letters, added last, are drawn
  // over them.
  const engine::Geometry letters = std::exchange(geometry, {});
  const auto add = [&](const glm::vec2& way, const std::uint32_t* colour) {
    const auto first = static_cast<std::uint32_t>(geometry.vertices.size());
    for (engine::Vertex vertex : letters.vertices) {
      vertex.position += way;
      if (colour != nullptr) vertex.colour = *colour;
      geometry.vertices.push_back(vertex);
    }
    // Indices count from the start of each copy: if a copy begins at vertex 8, its index 3 becomes
    // 11.
    for (const std::uint32_t index : letters.indices) geometry.indices.push_back(first + index);
  };
  const std::uint32_t colour = engine::PackColour(colour_);
  for (const glm::vec2 corner : {glm::vec2(-1, -1), {-1, 1}, {1, 1}, {1, -1}}) add(corner * width, &colour);
  add({0, 0}, nullptr);
}

}  // namespace ui
