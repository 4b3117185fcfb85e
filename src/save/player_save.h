#pragma once

#include <memory>

namespace save {

class Account;
class DataVersions;
class Progress;
class Settings;

// All that the device keeps for the player. Whoever uses a part includes its header.
struct PlayerSave {
 private:
  struct Parts;
  const std::unique_ptr<Parts> parts_;

 public:
  PlayerSave();
  ~PlayerSave();

  Account& account;
  Settings& settings;
  Progress& progress;
  DataVersions& versions;

  // False for a save of another version, which is taken over as far as it can be read.
  bool Load();
  void Save();
  void Close();  // the game is torn down
  void Reset();  // deletes the account and most settings from the device
};

}  // namespace save
