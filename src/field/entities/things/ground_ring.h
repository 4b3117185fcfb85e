#pragma once

#include "engine/render/drawable.h"

namespace App::Field::Maps {

// A faint disc with a clear rim on the ground. It is one unit in radius: scale its object.
class GroundRing : public engine::MeshView {
 public:
  explicit GroundRing(std::uint32_t colour);  // 0xBBGGRR
};

}  // namespace App::Field::Maps
