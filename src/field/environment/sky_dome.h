#pragma once

#include <array>
#include <glm/mat4x4.hpp>

#include "engine/render/drawable.h"
#include "field/environment/sky_painting.h"

namespace field {

struct Map;

// Returns the place of hills and mountain. The ground ends at the far plane, in a straight line across the
// picture. They are nearer, and stand where that line is seen.
glm::mat4 PlaceOfHills(const engine::Camera& camera);

// Draws the sky behind everything: haze over the horizon, clouds, stars by night, and Mount Fuji in its real
// direction. Clouds and hills turn with the mountain, so that they never hide it. Visible when the camera
// looks up.
class SkyDome : public engine::Drawable {
 public:
  explicit SkyDome(const Map& map) : map_(map) {}

  void OnCreate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  struct Part {
    SkyPieces pieces;
    engine::Values values;
  };
  enum { Day, Night, Stars, Clouds, Mountain, Hills, kParts };  // farthest first
  const Map& map_;
  std::array<Part, kParts> parts_;
  std::shared_ptr<engine::Material> material_;
};

}  // namespace field
