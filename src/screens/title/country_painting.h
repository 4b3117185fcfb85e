#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/area.h"
#include "engine/geo/geo_point.h"
#include "engine/render/texture.h"

namespace screens {

// A picture of the whole country, as large as it fits into the window.
struct CountryPainting {
  struct Wish {
    glm::ivec2 size{0};               // size of the window in pixels
    std::vector<engine::Area> words;  // areas of texts and buttons, from the lower left: no land lies there
    bool night = false;
    std::map<int, float> painted;  // painted shares above 0, by official code of the prefecture
    // The player's position, and the round picture that shows the street there. A line connects the two.
    std::optional<engine::GeoPoint> here;
    engine::Area lens;
    bool operator==(const Wish&) const = default;
    Wish Coarse() const;  // the same picture, with fewer pixels if it is large
  };

  static constexpr float kShallows = 44;  // width of the shallow water along the shores, in canvas units

  std::shared_ptr<engine::Texture> picture;  // alpha: 1 is water, 0 is land
  std::shared_ptr<engine::Texture> shores;   // 1 at a shore, 0 at a distance of kShallows

  // Paints the picture. Reads the borders and lights from the folder; takes a tenth of a second.
  static CountryPainting Paint(const Wish& wish, const std::filesystem::path& folder);
};

}  // namespace screens
