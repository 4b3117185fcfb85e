#pragma once

#include <vector>

#include "field/look/solids.h"

namespace field {

// The parts of a walker, each around the joint that it turns at. They look to the north; arm and leg are the
// right ones, the left ones are their mirror images.
struct FigureModel {
  std::vector<Solid> head, eyes, body, arm, leg;
};

// One of eight costumes in one of four colours, by the skin's model number: 109‹costume›010‹colour›.
FigureModel Figure(int skinModelId);
inline constexpr glm::vec3 kEyes{0, .95f, 1.04f};  // where they sit on the head

// Where the parts are joined to the object, or to the body; those of the right side.
inline constexpr glm::vec3 kLegJoint{.52f, 2.1f, 0}, kBodyJoint{0, 2.2f, 0};
inline constexpr glm::vec3 kArmJoint{.98f, 1.7f, 0}, kNeck{0, 2.1f, 0};  // of the body
constexpr glm::vec3 LeftOf(const glm::vec3& joint) { return {-joint.x, joint.y, joint.z}; }

// The figure in one piece, for pictures: all of it, or what is above the legs.
std::vector<Solid> StandingFigure(int skinModelId, bool withLegs = true);

constexpr bool IsFigure(int modelId) { return modelId / 1000000 == 109; }

std::vector<Solid> Mirrored(std::vector<Solid> solids);

}  // namespace field
