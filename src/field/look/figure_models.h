#pragma once

#include <vector>

#include "field/look/solids.h"

namespace field {

// The parts of a character, each relative to the joint that it turns around. The character faces north. Arm
// and leg are the right ones; the left ones are mirror images.
struct FigureModel {
  std::vector<Solid> head, eyes, body, arm, leg;
};

// Returns one of eight costumes in one of four colours, by the skin's model number: 109‹costume›010‹colour›.
FigureModel Figure(int skinModelId);
inline constexpr glm::vec3 kEyes{0, .95f, 1.04f};  // place on the head

// The joints of the right side, relative to the object or, where noted, to the body.
inline constexpr glm::vec3 kLegJoint{.52f, 2.1f, 0}, kBodyJoint{0, 2.2f, 0};
inline constexpr glm::vec3 kArmJoint{.98f, 1.7f, 0}, kNeck{0, 2.1f, 0};  // relative to the body
constexpr glm::vec3 LeftOf(const glm::vec3& joint) { return {-joint.x, joint.y, joint.z}; }

// Returns the figure in one piece, for pictures, with or without the legs.
std::vector<Solid> StandingFigure(int skinModelId, bool withLegs = true);

constexpr bool IsFigure(int modelId) { return modelId / 1000000 == 109; }

std::vector<Solid> Mirrored(std::vector<Solid> solids);

}  // namespace field
