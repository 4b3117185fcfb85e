#include "save/player_save.h"

#include "save/kept_rows.h"

namespace save {

bool PlayerSave::Load() {
  settings.Load();
  progress.Load();
  versions.Load();
  account.Load();
  return Preferences().Get<std::int32_t>(kVersion, SAVE_VERSION) == SAVE_VERSION;
}

void PlayerSave::Save() {
  account.Save();
  settings.Save();
  progress.Save();
  versions.Save();
}

void PlayerSave::Close() {
  account.Close();
  settings.Close();
  progress.Close();
  versions.Close();
}

void PlayerSave::Reset() {
  account.Reset();
  settings.Reset();
  progress.Reset();
  versions.Reset();
}

}  // namespace save
