#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <string>
#include <vector>

#include "field/walk/kept_walk.h"
#include "screens/home/home_screen.h"

namespace screens {

// Shows a walk that another device has recorded, and lets the blocks that it has painted take colour.
class WalkOnMap : public HomePart {
 public:
  using HomePart::HomePart;

  bool IsWatched() const;

  void OnUpdate() override;

 private:
  engine::Steps Show();
  engine::Steps TakeColour();
  void GoBack();
  void Stage(bool fromAfar);
  void Remember();
  bool HasGoneOn() const;
  struct Paint {
    std::string blockId;
    glm::vec3 from;  // where the walk has come to the block
  };
  std::vector<Paint> PaintInView() const;

  // What is shown now. The player may add another walk in the meantime, which is shown after it.
  field::KeptWalk::Points walk_;
  std::vector<std::string> held_;          // its blocks that wait for their colour
  float staged_ = 0;                       // distance of the camera while the walk is shown
  std::optional<engine::GeoPoint> stood_;  // where the player was then
  double activeAt_ = 0;                    // the game time at which the map was last in use
  double watchedUntil_ = 0;                // the game time until which the player looks at the walk
};

}  // namespace screens
