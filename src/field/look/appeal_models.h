#pragma once

#include "field/look/solids.h"

namespace field {

// Returns the model of a badge, by the number of its picture. Players show badges on their page. They are
// medals that face south, each with a small thing on it.
std::vector<Solid> AppealModel(int pictureId);

}  // namespace field
