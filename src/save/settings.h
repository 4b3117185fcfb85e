#pragma once

#include "save/kept.h"

namespace save {

// What the player has chosen.
class Settings : public Kept<Settings> {
 public:
  void Load();

  bool paintVibrateMode = true, autoSleep = true, nightMode = true, mapTargetMode = true;
  bool homeUISpotMode = true, singleSwipeRotate2D = false, singleSwipeRotate3D = true;
  bool isLowResolution = false, remoteMonochrome = false;
  bool isVerticalCameraReverse = false, isHorizontalCameraReverse = false;
  bool isRootMenuOpened = true, visibleFlag = true, visibleBackground = true, visibleMapText = true;
  std::int32_t remoteWalkingPointLimit = -1;  // walking points; -1: no limit
  float seVolume = 1.0f, bgmVolume = 0.7f;
  std::string fieldBGMSoundId = "BGM_FIELD_01";

  std::int32_t age() const { return 20; }  // the shops ask for one; nobody is asked

 private:
  friend Kept<Settings>;
  friend Row<Settings>;
  static const std::vector<Row<Settings>>& Rows();

  std::int32_t age_ = 0;
};

}  // namespace save
