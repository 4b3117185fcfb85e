#pragma once

#include <vector>

#include "field/look/solids.h"

namespace App::Field::Look {

// The parts of a walker, each around the joint that it turns at. They look to the north; arm and leg are the
// right ones, the left ones are their mirror images.
struct FigureModel {
  std::vector<Solid> head, eyes, body, arm, leg;
};

// One of eight costumes in one of four colours, by the skin's model number: 109‹costume›010‹colour›.
FigureModel Figure(int skinModelId);
inline constexpr glm::vec3 kEyes{0, .95f, 1.04f};  // where they sit on the head

constexpr bool IsFigure(int modelId) { return modelId / 1000000 == 109; }

std::vector<Solid> Mirrored(std::vector<Solid> solids);

}  // namespace App::Field::Look
