#pragma once

#include <glm/vec2.hpp>

// The feel of the field camera. Distances in units of the world, angles in degrees, and smoothing as the
// share of the way still to go that is covered per second.
namespace field {

struct RootSetting {
  // Units for a pixel of a ground drag on a screen of 960 rows, seen from farthest and from nearest: the
  // ground stays below the finger.
  float amountScalingMax = .8f, amountScalingMin = .007f;
  float amountSmooth = 12;
  float amountSmooth1 = 6;  // while it follows a target
  // Let go by a mouse, the map glides on as a list does, but not as far: one looks for a place there.
  float glideGrip = 30;          // share of the mouse's speed that it takes over, a second
  float glideLeft = .05f;        // of its speed, after a second
  float glideLeastSpeed = 1.5f;  // in pixels a second; slower is standing
  float glideSeenSpeed = 20;     // slower, nobody would stop it
};

struct PivotSetting {
  float amountMax = 22, amountMin = 6;  // height of the point looked at: a figure stands below the middle
  float amountSmooth = 4;
  float angleMax = 70, angleMin = 9;  // pitch in near view
  float angleMax2 = 90,
        angleMin2 = 90;  // pitch beyond it; as far as the map reaches, its edges stay out of view
  glm::vec2 angleScaling{.12f, .2f};  // degrees for a pixel of a drag that turns: pitch, yaw
  float angleScaling1 = 1;            // of a twist
  float angleSmooth = 10;
  float angleSmoothGain = 12;  // a second, up to that, where it turns by itself
  float angleMin0 = 30;        // below this pitch the height holds without a target too
};

struct ViewpointSetting {
  float amountMax = 1'600'000, amountMin = 14;  // distance
  float amountMid = 200;                        // near view begins here
  float amountScaling = .15f;                   // share of the distance for a centimetre of a pinch
  float amountSmooth = 8;
  float amountSmooth1 = 3;  // while a screen moves the camera
  // A button leads to the next row within the time of a slow click, and held on, evenly past it.
  float buttonClick = .3f;  // seconds
  float buttonPace = 2.4f;  // share of the distance, a second
};

struct ShakeSetting {
  float positionIntenseX = .4f, positionIntenseY = .4f;
  float intervalTime = .04f;
  float fade = 4;  // begins to calm down this part of a second before the end
};

}  // namespace field
