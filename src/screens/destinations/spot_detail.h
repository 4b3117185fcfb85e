#pragma once

#include <optional>
#include <string>

namespace screens {

struct SpotDetail {
  static constexpr char kName[] = "SpotDetail";
  std::string spot{};  // its id
  // How the map is to be found again.
  struct Camera {
    int zoomLevel;
    float idealAmountZ;
  };
  std::optional<Camera> camera{};
};

}  // namespace screens
