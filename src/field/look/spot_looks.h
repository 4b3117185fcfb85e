#pragma once

#include <chrono>
#include <map>
#include <vector>

#include "field/look/solids.h"

namespace field {

// Return the models and logos of the kinds of spots, by their numbers in the table SpotKind.
const std::map<int, std::vector<Solid>>& SpotModels();
const std::map<int, std::vector<Solid>>& SpotLogos();  // look like rubber stamps; shown beside names

// Returns the model for a month: the great ginkgo is gold in autumn.
int InSeason(int modelId, std::chrono::month month);

}  // namespace field
