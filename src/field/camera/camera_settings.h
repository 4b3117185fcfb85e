#pragma once

#include <glm/vec2.hpp>

// The feel of the field camera. Distances in units of the world, angles in degrees, and smoothing as the
// share of the way still to go that is covered per second.
namespace field {

struct RootSetting {
  // Units for a pixel of a ground drag on a screen of 960 rows, seen from farthest and from nearest: the
  // ground stays below the finger.
  float AmountScalingMax = .8f, AmountScalingMin = .007f;
  float AmountSmooth = 12;
  float AmountSmooth1 = 6;  // while it follows a target
  // Let go by a mouse, it glides on as a list does, but not as far: one looks for a place there.
  float GlideGrip = 30;          // share of the mouse's speed that it takes over, a second
  float GlideLeft = .05f;        // of its speed, after a second
  float GlideLeastSpeed = 1.5f;  // in pixels a second; slower is standing
  float GlideSeenSpeed = 30;     // slower, nobody would stop it
};

struct PivotSetting {
  float AmountMax = 22, AmountMin = 6;  // height of the point looked at: a figure stands below the middle
  float AmountSmooth = 4;
  float AngleMax = 70, AngleMin = 9;  // pitch in near view
  float AngleMax2 = 90,
        AngleMin2 = 90;  // pitch beyond it; as far as the map reaches, its edges stay out of view
  glm::vec2 AngleScaling{.12f, .2f};  // degrees for a pixel of a drag that turns: pitch, yaw
  float AngleScaling1 = 1;            // of a twist
  float AngleSmooth = 10;
  float AngleSmoothGain = 12;  // a second, up to that, where it turns by itself
  float AngleMin0 = 30;        // below this pitch the height holds without a target too
};

struct ViewpointSetting {
  float AmountMax = 1'600'000, AmountMin = 14;  // distance
  float AmountMid = 200;                        // near view begins here
  float AmountScaling = .15f;                   // share of the distance for a centimetre of a pinch
  float AmountSmooth = 8;
  float AmountSmooth1 = 3;  // while a screen moves the camera
};

struct ShakeSetting {
  float PositionIntenseX = .4f, PositionIntenseY = .4f;
  float IntervalTime = .04f;
  float Fade = 4;  // begins to calm down this part of a second before the end
};

}  // namespace field
