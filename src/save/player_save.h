#pragma once

#include "save/account.h"
#include "save/data_versions.h"
#include "save/progress.h"
#include "save/settings.h"

namespace save {

// All that the device keeps for the player. Whoever needs a part is given that part.
struct PlayerSave {
  Account account;
  Settings settings;
  Progress progress;
  DataVersions versions;

  // False for a save of another version, which is taken over as far as it can be read.
  bool Load();
  void Save();
  void Close();  // the game is torn down
  void Reset();  // deletes the account and most settings from the device
};

}  // namespace save
