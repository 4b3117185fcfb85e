#pragma once

#include "save/kept.h"

namespace save {

// The values, each with its key in settings.cpp.
struct SettingValues {
  bool paintVibrateMode = true, autoSleep = true, nightMode = true, mapTargetMode = true;
  bool homeUISpotMode = true, singleSwipeRotate2D = false, singleSwipeRotate3D = true;
  bool isLowResolution = false, remoteMonochrome = false;
  bool isVerticalCameraReverse = false, isHorizontalCameraReverse = false;
  bool isRootMenuOpened = true, visibleFlag = true, visibleBackground = true, visibleMapText = true;
  std::int32_t remoteWalkingPointLimit = -1;  // price in walking points from which the game asks; -1: never
  float seVolume = 1.0f, bgmVolume = 0.7f;
  std::string fieldBGMSoundId = "BGM_FIELD_01";
  std::int32_t storedAge = 0;  // from earlier versions
};

class Settings : public SettingValues, public Kept<Settings> {
 public:
  void Load();

  std::int32_t age() const { return 20; }  // the shops' requests need an age, but the player isn't asked

 private:
  friend Kept<Settings>;
  friend Row<Settings>;
  static std::span<const Row<Settings>> Rows();
};

}  // namespace save
