#pragma once

#include "engine/canvas/graphic.h"

namespace screens {

// A round picture of the street where the player is. The main camera draws into it instead of the screen.
class StreetLens : public engine::Graphic {
 public:
  StreetLens() { role = Role::Photo; }

  void OnPopulateMesh(engine::Geometry& geometry) override;
  std::shared_ptr<engine::Texture> texture() const override { return picture_; }

  // Lets the camera draw to the screen again. The last picture stays.
  void Release();

  void OnUpdate() override;
  void OnDisable() override;

 protected:
  bool sharesAtlas() const override { return false; }

 private:
  std::shared_ptr<engine::Texture> picture_;
  bool isReleased_ = false;
};

}  // namespace screens
