#pragma once

#include <filesystem>
#include <glm/vec2.hpp>
#include <optional>

namespace engine {

// Where on the desktop a window's content lies, in the desktop's own units, y down.
struct WindowPlace {
  glm::ivec2 position{0}, size{0};  // also while it is maximised: to come back to
  bool maximised = false;
  bool operator==(const WindowPlace&) const = default;

  // Where there is room for the whole window: moved as little as possible, and only then made smaller.
  WindowPlace Within(glm::ivec2 room, glm::ivec2 roomSize) const;
};

// The place that a file keeps from one start to the next; none where it has none, or one without sense.
std::optional<WindowPlace> ReadPlace(const std::filesystem::path& file);
void KeepPlace(const std::filesystem::path& file, const WindowPlace& place);

// How large the game is at first: it takes the same part of any screen, as words grow with the window, and
// leaves room for a title bar and panels, of which some desktops don't tell.
glm::ivec2 UsualWindowSize(glm::ivec2 screen);

}  // namespace engine
