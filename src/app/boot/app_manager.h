#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <string>

#include "engine/scene/event.h"
#include "framework/device/permission_object.h"
#include "framework/objects/singleton.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace app {

// Starts and ends the game within the lifetime of the program. The loading screen starts it. It is torn down
// in a fixed order when the player leaves or when everything has to start again. One object of the first
// scene owns it.
class AppManager : public framework::SingletonBehaviour<AppManager> {
 public:
  AppManager(state::Game& game, const field::Map& map) : game_(game), map_(map) {}

  bool enableGame = false;             // true between InitializeGame and FinalizeGame
  bool enableForegroundEvent = false;  // when true, the player is logged in again on return to the game
  // What to do at the next start, which resets both.
  bool clearCache = false, loadAssetBundleAll = false;
  // Parameters of the link that opened the game: a version for testers, and the source of the installation.
  std::int32_t forceUseClientVersion = 0;  // 0: the program's own version
  std::string installSource;
  std::string pushToken;  // address of this device for push messages; empty until it is known

  engine::Event<> onNewDay;  // raised when a day has begun while the game is open, after the login

  framework::PermissionObject& permission() const { return *permission_; }

  void InitializeGame();
  void FinalizeGame();
  // Returns to the loading screen, even in the middle of a change of screens.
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
  void LoginAgain(std::function<void()> then = nullptr);
  void FollowLink();
  void WatchDay();

  state::Game& game_;
  const field::Map& map_;
  engine::Ref<framework::PermissionObject> permission_;
  std::optional<std::chrono::local_days> day_;  // the day of the last login
};

}  // namespace app
