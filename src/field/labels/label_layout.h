#pragma once

#include <cstddef>
#include <glm/vec2.hpp>
#include <optional>
#include <span>
#include <vector>

namespace field {

// The box of a label that needs a place on the screen.
struct LabelBox {
  glm::vec2 centre{0}, size{0};
  float rank = 0;      // if two labels would overlap, the one with the higher rank is shown
  bool shown = false;  // whether the label is visible now; Arrange sets whether it stays or appears
  glm::vec2 reach{0};  // how far the label may move aside if its place is taken
  std::optional<glm::vec2> other{};  // alternative position of the label's middle
  // The point that the label names. It may move aside from there, and others that do so keep clear of it.
  std::optional<glm::vec2> place{};
  std::size_t words = 0;  // hash of a thing's name; 0 for other boxes
};

// Decides which labels are visible, so that none touches another one or a box in `taken`. A visible label
// keeps its place against others of about the same rank; otherwise labels would flicker while the map moves.
void Arrange(std::vector<LabelBox>& boxes, std::span<const LabelBox> taken = {});

// Moves a label away from the edges of the picture, by at most `most` times half its size. If `most` is 1,
// the label is completely visible as long as its middle is in the picture.
void StayWithin(LabelBox& label, const glm::vec2& picture, float most = 1);
bool IsWhole(const LabelBox& label, const glm::vec2& picture);
// Moves a label up or down, whichever is nearer, until it no longer covers `place` and the gap is large
// enough for it to appear.
void StepAside(LabelBox& label, const LabelBox& place);
// Moves a label sideways if it reaches under a control. If its middle is under the control, the label isn't
// moved, and has to be hidden.
void StayBeside(LabelBox& label, const LabelBox& control);

}  // namespace field
