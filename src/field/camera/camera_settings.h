#pragma once

#include <glm/vec2.hpp>

// Settings for the feel of the field camera. Distances are in units of the world, and angles in degrees.
// Smoothing is the share of the remaining way that is covered per second.
namespace field {

struct RootSetting {
  // World units per pixel of a ground drag on a screen of 960 rows, at the largest and the smallest distance.
  // They keep the ground below the finger.
  float amountScalingMax = .8f, amountScalingMin = .007f;
  float amountSmooth = 12;
  float amountSmooth1 = 6;  // smoothing while the camera follows a target
  // After a mouse drag, the map glides on as a list does, but not as far, because the player is looking for a
  // place.
  float glideGrip = 30;          // how quickly the measured speed follows the mouse, per second
  float glideLeft = .05f;        // share of the speed left after a second
  float glideLeastSpeed = 1.5f;  // pixels per second; the map stops below this
  float glideSeenSpeed = 20;     // pixels per second; below this, a touch isn't meant to stop the map
};

struct PivotSetting {
  float amountMax = 22, amountMin = 6;  // height of the point looked at; puts figures below the middle
  float amountSmooth = 4;
  float angleMax = 70, angleMin = 9;  // pitch in near view
  float angleMax2 = 90,
        angleMin2 = 90;  // pitch beyond near view; straight down, so that the map's edges stay out of view
  glm::vec2 angleScaling{.12f, .2f};  // degrees per pixel of a rotating drag: pitch, yaw
  float angleScaling1 = 1;            // degrees per degree of a twist
  float angleSmooth = 10;
  float angleSmoothGain = 12;  // growth of the smoothing per second, when the view turns by itself
  float angleMin0 = 30;        // below this pitch, the point looked at is raised even without a target
};

struct ViewpointSetting {
  float amountMax = 1'600'000, amountMin = 14;  // distance from the pivot
  float amountMid = 200;                        // distance at which the near view ends
  float amountScaling = .15f;                   // share of the distance per centimetre of a pinch
  float amountSmooth = 8;
  float amountSmooth1 = 3;  // smoothing while a screen moves the camera
  // A zoom button reaches the next row within the time of a slow click. If it is held longer, the zoom
  // continues at an even pace.
  float buttonClick = .3f;  // seconds
  float buttonPace = 2.4f;  // share of the distance per second
};

struct ShakeSetting {
  // Shares of the viewpoint's distance, so that the picture shakes equally from near and far.
  float positionIntenseX = .004f, positionIntenseY = .004f;
  float intervalTime = .04f;
  float fade = 4;  // the shaking calms down in the last 1/fade seconds
};

}  // namespace field
