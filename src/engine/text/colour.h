#pragma once

#include <cstdint>
#include <glm/vec4.hpp>
#include <optional>
#include <string_view>

namespace engine {

// Red, green, blue and alpha, 0 to 1, as shown on the screen (sRGB).
using Colour = glm::vec4;

// "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or one of the HTML colour names.
std::optional<Colour> ParseColour(std::string_view text);

// Eight bits a channel, red in the lowest byte, as vertices hold it.
std::uint32_t PackColour(const Colour& colour);

}  // namespace engine
