#pragma once

#include <glm/vec3.hpp>
#include <string>

namespace App::Sequence {

// Paints a block from afar. Asks first where that takes more walking points than the player spends without a
// word, and offers to restore them where they are too few.
void PaintFromAfar(const std::string& blockId, const glm::vec3& position);
// The server has refused that for want of walking points.
void OfferPointsFor(const std::string& blockId, const glm::vec3& position);
// One charge, for nothing in particular.
void OfferCharge();

}  // namespace App::Sequence
