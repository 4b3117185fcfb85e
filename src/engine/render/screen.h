#pragma once

#include <glm/vec2.hpp>

namespace engine {

// The game's picture, as the window or a test sets it.
class Screen {
 public:
  static glm::ivec2 size() { return size_; }  // in pixels
  static void SetSize(glm::ivec2 size) { size_ = size; }

  // Whether anybody can see it. Nothing is drawn while the window is minimised or covered.
  static bool isSeen() { return isSeen_; }
  static void SetSeen(bool seen) { isSeen_ = seen; }

 private:
  static inline glm::ivec2 size_{540, 960};
  static inline bool isSeen_ = true;
};

}  // namespace engine
