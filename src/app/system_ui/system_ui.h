#pragma once

#include <functional>
#include <memory>

#include "engine/scene/catalogue.h"
#include "framework/connection/connection_manager.h"
#include "framework/objects/singleton.h"

namespace app {

// What lies above every screen: the sign that the game talks to the server, and the windows of the system.
// One object of the first scene owns it.
class SystemUI : public framework::SingletonBehaviour<SystemUI> {
 public:
  // -- Settings
  std::shared_ptr<const engine::Template> m_ConnectingIconPrefab;
  std::function<engine::Object*()> m_FindRoot = [] { return nullptr; };  // the layer "Root System"

  // -- The sign shows while requests are sent, or the player waits for an answer.
  bool visibleConnectingIcon() const { return visibleConnectingIcon_; }
  void SetVisibleConnectingIcon(bool visible);  // false hides it whatever happens

  // Takes all windows away.
  void ClearAll();

  void OnStart() override;
  void OnUpdate() override { ShowConnecting(); }

 protected:
  void OnDestroySingleton() override;

 private:
  void ShowConnecting();

  engine::Ref<engine::Object> connectingIcon_;
  bool connectionManagerConnecting_ = false;
  bool visibleConnectingIcon_ = true;
  framework::ConnectionManager::ConnectionEvent::Id listener_ = 0;
};

}  // namespace app
