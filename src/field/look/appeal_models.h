#pragma once

#include "field/look/solids.h"

namespace field {

// The badges that players show on their page, by the number of the picture: medals that face the south, each
// with a small thing on it.
std::vector<Solid> AppealModel(int pictureId);

}  // namespace field
