#pragma once

#include <string_view>
#include <vector>

namespace engine {

// Returns for each character how much speaks for a Japanese phrase that ends before it. The model itself
// takes everything above 0 for an end.
std::vector<int> RatePhraseEnds(std::u32string_view text);

}  // namespace engine
