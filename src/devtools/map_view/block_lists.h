#pragma once

#include <string>
#include <vector>

namespace field {
class CityBlockManager;
}

// The loaded blocks as text, to be compared with what the server knows. In parts that every message and form
// takes.
namespace devtools {

inline constexpr std::size_t kLongestPart = 16'000;  // bytes

// An id a line.
std::vector<std::string> ListBlocks(const field::CityBlockManager& city);
// Section and block, a line for each that isn't painted yet.
std::vector<std::string> ListUnpaintedBlocks(const field::CityBlockManager& city);

}  // namespace devtools
