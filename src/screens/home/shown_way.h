#pragma once

#include <glm/vec3.hpp>
#include <span>
#include <vector>

#include "engine/geo/geo_point.h"
#include "field/walk/kept_walk.h"

namespace screens {

// What the map shows of a recorded walk. All positions and lengths are in world units, seen from `start`.
class ShownWay {
 public:
  using Points = std::span<const field::KeptWalk::Points::value_type>;

  // Chooses the longest part between the rides, or the end if there are only rides. Of parts that are about
  // as long, it is the newest.
  static ShownWay Choose(Points walk);

  const engine::GeoPoint& start() const { return start_; }
  float length() const { return places_.back().gone; }
  glm::vec3 size() const { return northEast_ - southWest_; }
  glm::vec3 middle() const { return (southWest_ + northEast_) / 2.f; }

  struct Place {
    glm::vec3 position;
    float radius;  // of the player's circle
    float gone;    // length of the way up to here
  };
  Place At(float gone) const;

 private:
  explicit ShownWay(Points points);

  engine::GeoPoint start_;
  std::vector<Place> places_;
  glm::vec3 southWest_{0}, northEast_{0};
};

}  // namespace screens
