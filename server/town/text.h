#pragma once

#include <string>

namespace town {

// A text for players in both languages.
struct Text {
  std::string ja, en;
};
using Language = std::string Text::*;

// Appends a region's name to those of the regions that contain it, separated by "|".
inline Text Within(const Text& whole, const Text& part) {
  return {whole.ja + "|" + part.ja, whole.en + "|" + part.en};
}

}  // namespace town
