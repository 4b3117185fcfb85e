#pragma once

#include <filesystem>
#include <glm/vec2.hpp>
#include <optional>

namespace engine {

// The place of a window's content on the desktop, in the desktop's own units, y down.
struct WindowPlace {
  glm::ivec2 position{0}, size{0};  // for a maximised window: the place to which it returns
  bool maximised = false;
  bool operator==(const WindowPlace&) const = default;

  // Returns this place, moved as little as necessary to lie within a part of the desktop, and made smaller
  // only if that part is too small.
  WindowPlace Within(glm::ivec2 room, glm::ivec2 roomSize) const;
};

// Reads the place that KeepPlace has saved. Returns nullopt if there is none or it isn't valid.
std::optional<WindowPlace> ReadPlace(const std::filesystem::path& file);
void KeepPlace(const std::filesystem::path& file, const WindowPlace& place);

// Returns the size of the window at the first start. It takes the same share of any screen, as text grows
// with the window, and leaves room for a title bar and panels, which some desktops don't report.
glm::ivec2 UsualWindowSize(glm::ivec2 screen);

}  // namespace engine
