#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "framework/device/permission_object.h"
#include "framework/objects/singleton.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace app {

// The game's lifetime within that of the program: switched on by the loading screen, torn down in a fixed
// order when the player leaves or when everything has to start anew. One object of the first scene owns it.
class AppManager : public framework::SingletonBehaviour<AppManager> {
 public:
  AppManager(state::Game& game, const field::Map& map) : game_(game), map_(map) {}

  bool enableGame = false;             // between InitializeGame and FinalizeGame
  bool enableForegroundEvent = false;  // coming back to the game logs the player in again
  // Wishes for the next boot, which uses them up.
  bool clearCache = false, loadAssetBundleAll = false;
  // Of the link that the game was opened with: for testers, and to know which poster people come from.
  std::int32_t forceUseClientVersion = 0;  // 0: that of the program
  std::string installSource;
  std::string pushToken;  // under which this device gets messages; empty until it is known

  framework::PermissionObject& permission() const { return *permission_; }

  void InitializeGame();
  void FinalizeGame();
  // Back to the loading screen, even out of a change of screens.
  void HotReset();

  void OnUpdate() override;
  void OnPause(bool paused) override;
  void OnQuit() override { FinalizeGame(); }

 protected:
  void OnCreateSingleton() override;
  void OnDestroySingleton() override;

 private:
  void StartAnalytics();
  void DestroyFieldObjects() const;
  void LoginAgain();
  void FollowLink();
  void WatchDay();

  state::Game& game_;
  const field::Map& map_;
  engine::Ref<framework::PermissionObject> permission_;
  std::optional<std::chrono::local_days> day_;  // of the last login
};

}  // namespace app
