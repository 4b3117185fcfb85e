#pragma once

#include <memory>

namespace save {

class Account;
class DataVersions;
class Progress;
class Settings;

// Everything that the device keeps for the player. Code that uses a part includes the part's header.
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

  // Loads all readable parts. Returns false if the save has another version.
  bool Load();
  void Save();
  void Close();  // called when the game is torn down; still saves the settings
  void Reset();  // deletes the account and most settings from the device
};

}  // namespace save
