#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <memory>

namespace engine {

class Location;

// Sensors simulates the compass and the attitude of a phone that the player looks at while walking. The
// phone's axes: x to the right of the screen, y to its top, z towards the eye.
class Sensors {
 public:
  enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

  explicit Sensors(std::shared_ptr<const Location> location) : location_(std::move(location)) {}

  // How the device is held.
  float tilt = 35;  // degrees: 0 upright, 90 flat on a table
  float turn = 0;   // degrees clockwise from the walking direction
  Orientation orientation = Orientation::Portrait;

  float trueHeading() const;         // degrees from north to east
  glm::vec3 magneticVector() const;  // microtesla
  glm::quat attitude() const;        // rotation from the phone's axes to east, north, up
  glm::vec3 gravity() const;         // in g

 private:
  std::shared_ptr<const Location> location_;
};

}  // namespace engine
