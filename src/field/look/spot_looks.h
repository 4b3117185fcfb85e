#pragma once

#include <chrono>
#include <map>
#include <vector>

#include "field/look/solids.h"

namespace field {

// What the kinds of spots look like, by the numbers that the table SpotKind gives them.
const std::map<int, std::vector<Solid>>& SpotModels();
const std::map<int, std::vector<Solid>>& SpotLogos();  // beside the names: stamps, as a rally collects them

// A model as it looks in a month: the great ginkgo is gold in autumn.
int InSeason(int modelId, std::chrono::month month);

}  // namespace field
