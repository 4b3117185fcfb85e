#include "app/system_ui/system_ui.h"

#include "ui/roots/waiting.h"

namespace app {

using engine::Object;
using framework::ConnectionManager;

// ---- Connecting sign

void SystemUI::OnStart() {
  Object* root = m_FindRoot();
  if (root == nullptr || m_ConnectingIconPrefab == nullptr) return;
  connectingIcon_ = engine::Instantiate(*m_ConnectingIconPrefab, root);
  ShowConnecting();
  listener_ = ConnectionManager::AddListenerOfConnection([this](bool connecting) {
    connectionManagerConnecting_ = connecting;
    ShowConnecting();
  });
}

void SystemUI::OnDestroySingleton() {
  ConnectionManager::RemoveListenerOfConnection(listener_);
  if (connectingIcon_) engine::Destroy(*connectingIcon_);
}

void SystemUI::SetVisibleConnectingIcon(bool visible) {
  visibleConnectingIcon_ = visible;
  ShowConnecting();
}

void SystemUI::ShowConnecting() {
  if (!connectingIcon_) return;
  const bool isWaiting = ui::Waiting::isAny();
  connectingIcon_->SetActive((connectionManagerConnecting_ || isWaiting) && visibleConnectingIcon_);
  if (std::exchange(isWaiting_, isWaiting) == isWaiting) return;
  isWaiting ? connectingIcon_->SetAsLastSibling() : connectingIcon_->SetAsFirstSibling();
}

// ---- Windows

void SystemUI::ClearAll() {
  if (const Object* root = m_FindRoot()) {
    std::vector<engine::Ref<Object>> windows;
    for (const auto& child : root->children()) {
      if (!(connectingIcon_ == child.get())) windows.emplace_back(*child);
    }
    for (const auto& window : windows) engine::Destroy(*window);
  }
  connectionManagerConnecting_ = false;
  ShowConnecting();
}

}  // namespace app
