#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <memory>

namespace engine {

class Location;

// Compass and attitude of a phone that the player looks at while walking. Its axes: x to the right of the
// screen, y to its top, z towards the eye.
class Sensors {
 public:
  enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

  explicit Sensors(std::shared_ptr<const Location> location) : location_(std::move(location)) {}

  // How the device is held.
  float tilt = 35;  // degrees: 0 upright, 90 as it lies on a table
  float turn = 0;   // from the way ahead, clockwise
  Orientation orientation = Orientation::Portrait;

  float trueHeading() const;         // degrees from north to east
  glm::vec3 magneticVector() const;  // microtesla
  glm::quat attitude() const;        // from the phone's axes to east, north, up
  glm::vec3 gravity() const;         // in g

 private:
  std::shared_ptr<const Location> location_;
};

}  // namespace engine
