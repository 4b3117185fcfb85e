#pragma once

#include <string>

namespace town {

// Whatever players read, in both languages.
struct Text {
  std::string ja, en;
};
using Language = std::string Text::*;

// A region's own name behind that of what it lies in, parted by "|".
inline Text Within(const Text& whole, const Text& part) {
  return {whole.ja + "|" + part.ja, whole.en + "|" + part.en};
}

}  // namespace town
