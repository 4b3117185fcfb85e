#include "save/player_save.h"

#include "save/account.h"
#include "save/data_versions.h"
#include "save/kept_rows.h"
#include "save/progress.h"
#include "save/settings.h"

namespace save {

struct PlayerSave::Parts {
  Account account;
  Settings settings;
  Progress progress;
  DataVersions versions;
};

PlayerSave::PlayerSave()
    : parts_(std::make_unique<Parts>()),
      account(parts_->account),
      settings(parts_->settings),
      progress(parts_->progress),
      versions(parts_->versions) {}

PlayerSave::~PlayerSave() = default;

bool PlayerSave::Load() {
  settings.Load();
  progress.Load();
  versions.Load();
  account.Load();
  return Preferences().Get<std::int32_t>(kVersion, kSaveVersion) == kSaveVersion;
}

void PlayerSave::Save() {
  account.Save();
  settings.Save();
  progress.Save();
  versions.Save();
}

void PlayerSave::Close() {
  if (Preferences().Has(kVersion)) settings.Save();  // a change may be a moment old, and unsaved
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
