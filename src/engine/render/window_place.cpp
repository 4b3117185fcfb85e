#include "engine/render/window_place.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <glm/common.hpp>

#include "engine/files/files.h"

namespace engine {

WindowPlace WindowPlace::Within(glm::ivec2 room, glm::ivec2 roomSize) const {
  const glm::ivec2 fitting = glm::min(size, roomSize);
  return {glm::clamp(position, room, room + roomSize - fitting), fitting, maximised};
}

std::optional<WindowPlace> ReadPlace(const std::filesystem::path& file) {
  WindowPlace place;
  int maximised = 0;
  const std::string text = ReadFile(file).value_or("");
  const int read = std::sscanf(text.c_str(), "%d,%d,%d,%d,%d", &place.position.x, &place.position.y,
                               &place.size.x, &place.size.y, &maximised);
  place.maximised = maximised != 0;
  return read == 5 && place.size.x > 0 && place.size.y > 0 ? std::optional(place) : std::nullopt;
}

void KeepPlace(const std::filesystem::path& file, const WindowPlace& place) {
  WriteFile(file, fmt::format("{},{},{},{},{:d}\n", place.position.x, place.position.y, place.size.x,
                              place.size.y, place.maximised));
}

glm::ivec2 UsualWindowSize(glm::ivec2 screen) {
  constexpr glm::vec2 kSize{540, 960};
  constexpr float kShortSide = 1080;  // short side of the screen that kSize is made for
  const glm::vec2 size = kSize * std::max(1.f, float(std::min(screen.x, screen.y)) / kShortSide);
  return glm::min(size, glm::vec2(screen) * (kSize.y / kShortSide));  // leaves room for title bar and panels
}

}  // namespace engine
