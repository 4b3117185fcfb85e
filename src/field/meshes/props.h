#pragma once

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <span>
#include <string_view>
#include <vector>

#include "field/meshes/mesh_plan.h"

namespace field {

// The density and the size of a prop, from the columns of the master table BlockProps.
struct PropSettings {
  float amountRate;
  float scaleWidthMin, scaleWidthMax;
  float scaleHeightMin, scaleHeightMax;
  bool widthHeightRatioEqual;
};

// One copy of a prop's model.
struct PropLayout {
  glm::vec3 position;
  glm::quat rotation;
  glm::vec3 scale;
};

// A solid model. Attributes that it does not have are empty.
struct PropMesh : MeshData {
  std::vector<glm::vec3> normals;
  std::vector<std::uint32_t> colours;
};

// Scatters copies of a prop over a block's ground on a jittered grid, at least one where there is ground at
// all. The same block id gives the same copies every time.
std::vector<PropLayout> ScatterProps(std::string_view blockId, const MeshPlan& plan,
                                     const PropSettings& settings);

// Merges the copies into as few meshes as 16-bit indices allow.
std::vector<PropMesh> CreateProps(const PropMesh& model, std::span<const PropLayout> layouts);

}  // namespace field
