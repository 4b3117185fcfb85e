#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <span>

#include "field/walk/kept_walk.h"
#include "screens/home/home_screen.h"

namespace screens {

// Shows a walk that another device has recorded: the map goes along it, and the blocks that it has painted
// take colour. Whoever taps something or walks on has seen enough.
class WalkOnMap : public HomePart {
 public:
  using HomePart::HomePart;
  using Way = std::span<const field::KeptWalk::Points::value_type>;

  bool isShowing() const { return !show_.expired(); }
  // Whether the player looks at a walk, or reads what it has brought, which comes before its celebrations.
  bool IsWatched() const;

  void OnUpdate() override;

 private:
  void GoBack(bool hasGoneOn);
  void Remember();
  bool HasGoneOn() const;
  bool IsTaken() const;

  engine::Steps Show();
  bool HasSeenEnough() const;
  void ChooseDistance(Way way);
  glm::vec3 MiddleAround(Way way, Way::iterator point) const;
  engine::Steps GoAlong(Way way);
  glm::vec3 PositionOf(const engine::GeoPoint& place) const;
  void Paint(const Way::value_type& point);
  void PaintAround();

  std::weak_ptr<void> show_;               // held while the map shows a walk
  double shownAt_ = 0;                     // the real time at which its picture has appeared
  double watchedUntil_ = 0;                // the game time until which the player looks at the last picture
  double restsAt_ = 0;                     // the game time from which the player counts as resting
  std::optional<engine::GeoPoint> stood_;  // where the player was when the map came to rest, ...
  float staged_ = 0;                       // ... and the distance of the camera
};

}  // namespace screens
