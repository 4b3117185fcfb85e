#pragma once

#include <functional>
#include <memory>

#include "engine/scene/catalogue.h"
#include "framework/connection/connection_manager.h"
#include "framework/objects/singleton.h"

namespace app {

// The layer above all screens, with the icon for running requests and the system's windows. One object of the
// first scene owns it.
class SystemUI : public framework::SingletonBehaviour<SystemUI> {
 public:
  // -- Settings
  std::shared_ptr<const engine::Template> m_ConnectingIconPrefab;
  std::function<engine::Object*()> m_FindRoot = [] { return nullptr; };  // returns the layer "Root System"

  // -- The icon is visible while requests are being sent, or the player waits for an answer. In the latter
  // case, it is in front of the window that waits.
  bool visibleConnectingIcon() const { return visibleConnectingIcon_; }
  void SetVisibleConnectingIcon(bool visible);  // false hides the icon even during requests

  // Removes all windows.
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
  bool isWaiting_ = false;
  framework::ConnectionManager::ConnectionEvent::Id listener_ = 0;
};

}  // namespace app
