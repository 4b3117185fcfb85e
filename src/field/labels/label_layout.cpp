#include "field/labels/label_layout.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <glm/common.hpp>
#include <glm/vector_relational.hpp>
#include <numeric>

namespace field {

namespace {

constexpr float kLeastGap = 6;                    // between two labels
constexpr float kLoyalty = 10;                    // added to the rank of a visible label
constexpr float kRoom = 8;                        // additional gap that a hidden label needs to appear
constexpr float kFree = kLeastGap + kRoom + .1f;  // gap at which a hidden label appears

bool Touch(const LabelBox& a, const LabelBox& b, float gap) {
  const glm::vec2 way = a.centre - b.centre, reach = (a.size + b.size) * .5f + gap;
  return std::abs(way.x) < reach.x && std::abs(way.y) < reach.y;
}

// Moves a label to the free place nearest to its own within its reach, beside the labels that are already
// placed.
void FindPlaceBeside(LabelBox& label, const std::vector<const LabelBox*>& placed, const auto& isFree) {
  std::vector<float> ways[2]{{0}, {0}};  // possible moves: horizontal, and vertical
  LabelBox own = label;
  own.centre = label.place.value_or(label.centre);
  for (const LabelBox* other : placed) {
    const glm::vec2 away = (label.size + other->size) / 2.f + kFree, to = other->centre - own.centre;
    if (glm::any(glm::greaterThan(glm::abs(to), away + label.reach))) continue;
    for (int axis = 0; axis < 2; ++axis) {
      for (const float way : {to[axis] - away[axis], to[axis] + away[axis]}) {
        if (std::abs(way) <= label.reach[axis]) ways[axis].push_back(way);
      }
    }
  }
  float nearest = INFINITY;
  for (const float x : ways[0]) {
    for (const float y : ways[1]) {
      const float far = std::abs(x) + std::abs(y);
      LabelBox aside = own;
      aside.centre += glm::vec2(x, y);
      if (far >= nearest || !isFree(aside)) continue;
      nearest = far;
      label.centre = aside.centre;
      label.shown = true;
    }
  }
}

}  // namespace

void Arrange(std::vector<LabelBox>& boxes, std::span<const LabelBox> taken) {
  std::vector<std::size_t> order(boxes.size());
  std::iota(order.begin(), order.end(), std::size_t(0));
  std::ranges::stable_sort(order, std::greater(),
                           [&](std::size_t i) { return boxes[i].rank + (boxes[i].shown ? kLoyalty : 0); });
  std::vector<const LabelBox*> placed;
  for (const LabelBox& box : taken) placed.push_back(&box);
  for (const std::size_t i : order) {
    LabelBox& box = boxes[i];
    const float gap = box.shown ? kLeastGap : kLeastGap + kRoom;
    const auto isFree = [&](const LabelBox& label) {
      return std::ranges::none_of(placed, [&](const LabelBox* other) { return Touch(label, *other, gap); });
    };
    box.shown = isFree(box);
    if (!box.shown && box.other) {
      LabelBox other = box;
      other.centre = *box.other;
      if (other.shown = isFree(other); other.shown) box = other;
    }
    if (!box.shown && box.reach != glm::vec2(0)) {
      FindPlaceBeside(box, placed, [&](const LabelBox& label) {
        return isFree(label) && std::ranges::none_of(boxes, [&](const LabelBox& other) {
                 return &other != &box && other.place && Touch(label, {.centre = *other.place}, kFree);
               });
      });
    }
    if (box.shown) placed.push_back(&box);
  }
}

void StayWithin(LabelBox& label, const glm::vec2& picture, float most) {
  constexpr float kEdge = 6;  // space that stays free at the edges
  const glm::vec2 margin = label.size * .5f + kEdge;
  const glm::vec2 whole = glm::clamp(label.centre, margin, glm::max(margin, picture - margin));
  label.centre += glm::clamp(whole - label.centre, margin * -most, margin * most);
}

bool IsWhole(const LabelBox& label, const glm::vec2& picture) {
  const glm::vec2 half = label.size * .5f;
  return glm::all(glm::greaterThanEqual(label.centre - half, glm::vec2(0))) &&
         glm::all(glm::lessThanEqual(label.centre + half, picture));
}

void StepAside(LabelBox& label, const LabelBox& place) {
  if (!Touch(label, place, kFree)) return;
  const float way = (label.size.y + place.size.y) / 2 + kFree;
  label.centre.y = place.centre.y + (label.centre.y < place.centre.y ? -way : way);
}

void StayBeside(LabelBox& label, const LabelBox& control) {
  const float aside = label.centre.x - control.centre.x;
  if (!Touch(label, control, kFree) || std::abs(aside) < control.size.x / 2) return;
  const float way = (label.size.x + control.size.x) / 2 + kFree;
  label.centre.x = control.centre.x + (aside < 0 ? -way : way);
}

}  // namespace field
