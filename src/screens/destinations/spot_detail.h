#pragma once

#include <optional>
#include <string>

namespace screens {

struct SpotDetail {
  static constexpr char kName[] = "SpotDetail";
  std::string spot{};  // id of the spot
  // The view of the map, to be restored on return.
  struct Camera {
    int zoomLevel;
    float idealAmountZ;
  };
  std::optional<Camera> camera{};
};

}  // namespace screens
