#pragma once

#include <glm/vec2.hpp>

// The feel of the field camera. Distances in units of the world, angles in degrees, and smoothing as the part
// of the way that is covered per second.
namespace App::Field::Maps {

struct RootSetting {
  float AmountScalingMax = 0, AmountScalingMin = 0;  // of a ground drag, seen from far and from near
  float AmountSmooth = 0;
  float AmountSmooth1 = 0;  // while it follows a target
  float AngleSmooth = 0;
};

struct PivotSetting {
  float AmountMax = 0, AmountMin = 0;  // height of the point looked at, from afar and from near
  float AmountSmooth = 0;
  float AngleMax = 0, AngleMin = 0;    // pitch in near view
  float AngleMax2 = 0, AngleMin2 = 0;  // pitch beyond it
  glm::vec2 AngleScaling{0};           // of a drag that turns: pitch, yaw
  float AngleScaling1 = 0;             // of a twist
  float AngleSmooth = 0;
  float AngleMin0 = 0;  // below this pitch the height holds without a target too
};

struct ViewpointSetting {
  float AmountMax = 0, AmountMin = 0;  // distance, both above 0
  float AmountMid = 0;                 // near view begins here
  float AmountScaling = 0;             // of a pinch
  float AmountSmooth = 0;
  float AmountSmooth1 = 0;  // while a screen moves the camera
  float AngleSmooth = 0;
};

struct ShakeSetting {
  float PositionIntenseX = 0, PositionIntenseY = 0;
  float IntervalTime = 0;
};

}  // namespace App::Field::Maps
