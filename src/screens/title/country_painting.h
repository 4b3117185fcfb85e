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

// The country as one picture, as large as a window can show all of it.
struct CountryPainting {
  struct Wish {
    glm::ivec2 size{0};               // of the window, in pixels
    std::vector<engine::Area> words;  // and buttons, from the lower left: only sea lies there
    bool night = false;
    std::map<int, float> painted;  // shares of prefectures, by official code; above 0
    // Where the player is, and the round picture that shows it from near: a line leads there.
    std::optional<engine::GeoPoint> here;
    engine::Area lens;
    bool operator==(const Wish&) const = default;
    Wish Coarse() const;  // the same in few pixels, if it has many
  };

  static constexpr float kShallows = 44;  // so far from a shore, in units of the canvas

  std::shared_ptr<engine::Texture> picture;  // its alpha tells water from land
  std::shared_ptr<engine::Texture> shores;   // how near the next one is, up to there

  // Reads the lines and lights from the folder; takes a tenth of a second.
  static CountryPainting Paint(const Wish& wish, const std::filesystem::path& folder);
};

}  // namespace screens
