#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>

#include "engine/geo/geo_point.h"
#include "screens/home/home_screen.h"

namespace screens {

class ShownWay;

// Shows a walk that another device has recorded: the map goes along it, and the blocks that it has painted
// take colour. Then the map moves away until all of it is in the picture. Whoever taps something or walks on
// has seen enough.
class WalkOnMap : public HomePart {
 public:
  using HomePart::HomePart;

  bool isShowing() const { return !show_.expired(); }
  // Whether the player looks at a walk, or reads what it has brought, which comes before its celebrations.
  bool IsWatched() const;

  void End();  // called when another screen opens

  void OnUpdate() override;

 private:
  void GoBack(bool hasGoneOn);
  void Remember();
  bool HasGoneOn() const;
  bool IsTaken() const;

  engine::Steps Show();
  bool IsCovered() const;
  bool HasSeenEnough() const;
  bool HasTakenOver() const;
  float DistanceToSee(const ShownWay& way) const;
  float DistanceToSeeAll(const ShownWay& way) const;
  glm::vec2 SizeOf(const ShownWay& way) const;
  glm::vec3 MiddleAt(const ShownWay& way, float gone) const;
  glm::vec3 PositionOf(const ShownWay& way, const glm::vec3& place) const;
  engine::Steps GoAlong(const ShownWay& way, float gone);
  void LoadPicture(const ShownWay& way) const;
  engine::Steps ShowAll(const ShownWay& way);
  void PaintNext(const ShownWay& way, float gone);
  void PaintAround();

  std::weak_ptr<void> show_;               // held while the map shows a walk
  double shownAt_ = 0;                     // the real time at which its picture has appeared
  double watchedUntil_ = 0;                // the game time until which the player looks at the last picture
  double restsAt_ = 0;                     // the game time from which the player counts as resting
  std::optional<engine::GeoPoint> stood_;  // where the player was when the map came to rest, ...
  float staged_ = 0;                       // ... and the distance of the camera
};

}  // namespace screens
