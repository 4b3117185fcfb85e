#include "engine/services/sensors.h"

#include <cmath>
#include <glm/trigonometric.hpp>

#include "engine/services/location.h"

namespace engine {

float Sensors::trueHeading() const { return std::fmod(location_->heading() + turn, 360.f); }

glm::quat Sensors::attitude() const {
  return glm::angleAxis(glm::radians(-trueHeading()), glm::vec3(0, 0, 1)) *
         glm::angleAxis(glm::radians(90 - tilt), glm::vec3(1, 0, 0));
}

glm::vec3 Sensors::gravity() const { return glm::inverse(attitude()) * glm::vec3(0, 0, -1); }

glm::vec3 Sensors::magneticVector() const {
  constexpr glm::vec3 kFieldOfJapan(0, 30, -35);  // earth's magnetic field: to the north, and into the ground
  return glm::inverse(attitude()) * kFieldOfJapan;
}

}  // namespace engine
