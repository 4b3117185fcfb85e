#pragma once

#include <cstdint>
#include <glm/vec4.hpp>
#include <optional>
#include <string_view>

namespace engine {

// Red, green, blue and alpha, 0 to 1, as shown on the screen (sRGB).
using Colour = glm::vec4;

// Parses "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or one of the HTML colour names.
std::optional<Colour> ParseColour(std::string_view text);

// Returns a colour in the format of vertices: eight bits per channel, red in the lowest byte.
std::uint32_t PackColour(const Colour& colour);

}  // namespace engine
