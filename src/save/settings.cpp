#include "save/settings.h"

#include <boost/pfr/tuple_size.hpp>

#include "save/kept_rows.h"

namespace save {

std::span<const Row<Settings>> Settings::Rows() {
  using S = Settings;
  static const Row<Settings> rows[] = {
      {"PAINT_VIBERATE_MODE", &S::paintVibrateMode, KeptByReset},
      {"AUTO_SLEEP", &S::autoSleep, KeptByClear},
      {"NIGHT_MODE", &S::nightMode},
      {"MAP_TARGET_MODE", &S::mapTargetMode, KeptByReset},
      {"HOME_UI_SPOT_MODE", &S::homeUISpotMode, KeptByReset},
      {"SINGLE_SWIPE_ROTATE_2D", &S::singleSwipeRotate2D},
      {"SINGLE_SWIPE_ROTATE_3D", &S::singleSwipeRotate3D},
      {"IS_LOW_RESOLUTION", &S::isLowResolution},
      {"REMOTE_MONOCHROME", &S::remoteMonochrome},
      {"IS_VERTICAL_CAMERA_REVERSE", &S::isVerticalCameraReverse},
      {"IS_HORIZONTAL_CAMERA_REVERSE", &S::isHorizontalCameraReverse},
      {"IS_ROOT_MENU_OPENED", &S::isRootMenuOpened, KeptByReset},
      {"VISIBLE_FLAG", &S::visibleFlag, KeptByReset},
      {"VISIBLE_BACKGROUND", &S::visibleBackground, KeptByReset},
      {"IS_VISIBLE_MAP_TEXT", &S::visibleMapText},
      {"AGE", &S::storedAge, KeptByReset},
      {"REMOTE_MODE_QMP_LIMIT", &S::remoteWalkingPointLimit},
      {"SE_VOLUME", &S::seVolume},
      {"BGM_VOLUME", &S::bgmVolume},
      {"FIELD_BGM_ID", &S::fieldBGMSoundId},
  };
  static_assert(std::size(rows) == boost::pfr::tuple_size_v<SettingValues>,
                "a setting without a key would be lost at the next start");
  return rows;
}
template class Kept<Settings>;

void Settings::Load() {
  Kept::Load();
  // Keeps single-swipe rotation on for players whose save is older than this setting. Every version writes
  // PAINT_VIBERATE_MODE, so that key shows that there is a save.
  singleSwipeRotate2D |=
      Preferences().Has("PAINT_VIBERATE_MODE") && !Preferences().Has("SINGLE_SWIPE_ROTATE_2D");
}

}  // namespace save
