#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <memory>

namespace engine {

class Location;

// Compass and attitude of the phone. Its axes: x to the right of the screen, y to its top, z towards the eye.
class Sensors {
 public:
  enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

  virtual ~Sensors() = default;
  virtual void Enable() = 0;
  virtual float trueHeading() const = 0;         // degrees from north to east
  virtual glm::vec3 magneticVector() const = 0;  // microtesla
  virtual glm::quat attitude() const = 0;        // from the phone's axes to east, north, up
  virtual glm::vec3 gravity() const = 0;         // in g
  virtual Orientation orientation() const = 0;
};

// A phone that the player looks at while walking.
class HeldPhone final : public Sensors {
 public:
  explicit HeldPhone(std::shared_ptr<const Location> location) : location_(std::move(location)) {}

  float tilt = 35;  // degrees: 0 upright, 90 as it lies on a table
  float turn = 0;   // from the way ahead, clockwise

  void Enable() override {}
  float trueHeading() const override;
  glm::vec3 magneticVector() const override;
  glm::quat attitude() const override;
  glm::vec3 gravity() const override;
  Orientation orientation() const override { return Orientation::Portrait; }

 private:
  std::shared_ptr<const Location> location_;
};

}  // namespace engine
