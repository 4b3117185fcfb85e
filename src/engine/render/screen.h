#pragma once

#include <glm/vec2.hpp>

namespace engine {

// The size of the game's picture in pixels: that of the window, or what a test sets.
class Screen {
 public:
  static glm::ivec2 size() { return size_; }
  static void SetSize(glm::ivec2 size) { size_ = size; }

 private:
  static inline glm::ivec2 size_{540, 960};
};

}  // namespace engine
