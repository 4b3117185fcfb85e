#pragma once

#include <string>
#include <vector>

namespace field {
class CityBlockManager;
}

// Lists the loaded blocks as text, to compare them with the server. The text is split into parts that fit
// into any message or form.
namespace devtools {

inline constexpr std::size_t kLongestPart = 16'000;  // bytes

// One id in each line.
std::vector<std::string> ListBlocks(const field::CityBlockManager& city);
// The ids of the section and the block for each unpainted block, one block in each line.
std::vector<std::string> ListUnpaintedBlocks(const field::CityBlockManager& city);

}  // namespace devtools
