#pragma once

#include <cstddef>
#include <glm/vec2.hpp>
#include <optional>
#include <span>
#include <vector>

namespace field {

// A label that would like to be seen.
struct LabelBox {
  glm::vec2 centre{0}, size{0};
  float rank = 0;                    // the higher one stays where two would cover each other
  bool shown = false;                // now; and after Arrange, from now on
  glm::vec2 reach{0};                // so far aside it may stand where its own place is taken
  std::optional<glm::vec2> other{};  // where its middle may be instead
  std::size_t words = 0;             // a hash of what it says, where that matters
};

// Decides which labels show, so that none touches another. A label that shows keeps its place against others
// of about its rank, or the map would flicker while it moves. What is taken already stays free of them.
void Arrange(std::vector<LabelBox>& boxes, std::span<const LabelBox> taken = {});

// Moves a label in from the edges of the picture, by so much of its half size: with 1 it is whole as long as
// its middle lies in sight.
void StayWithin(LabelBox& label, const glm::vec2& picture, float most = 1);
bool IsWhole(const LabelBox& label, const glm::vec2& picture);
// Moves a label up or down, whichever is nearer, until it leaves the place free and may appear beside it.
void StepAside(LabelBox& label, const LabelBox& place);
// Moves a label sideways that would reach under a control. One whose middle lies there stays: it has to go.
void StayBeside(LabelBox& label, const LabelBox& control);

}  // namespace field
