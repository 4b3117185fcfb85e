#include "app/system_ui/system_ui.h"

#include "ui/roots/waiting.h"

namespace app {

using engine::Object;
using framework::ConnectionManager;

// ---- Connecting sign

void SystemUI::OnStart() {
  Object* root = m_FindRoot();
  if (root == nullptr || m_ConnectingIconPrefab == nullptr) return;
  m_ConnectingIcon = engine::Instantiate(*m_ConnectingIconPrefab, root);
  ShowConnecting();
  m_Listener = ConnectionManager::AddListenerOfConnection([this](bool connecting) {
    m_ConnectionManagerConnecting = connecting;
    ShowConnecting();
  });
}

void SystemUI::OnDestroySingleton() {
  ConnectionManager::RemoveListenerOfConnection(m_Listener);
  if (m_ConnectingIcon) engine::Destroy(*m_ConnectingIcon);
}

void SystemUI::SetVisibleConnectingIcon(bool visible) {
  m_VisibleConnectingIcon = visible;
  ShowConnecting();
}

void SystemUI::ShowConnecting() {
  const bool connecting = m_ConnectionManagerConnecting || ui::Waiting::isAny();
  if (m_ConnectingIcon) m_ConnectingIcon->SetActive(connecting && m_VisibleConnectingIcon);
}

// ---- Windows

void SystemUI::ClearAll() {
  if (const Object* root = m_FindRoot()) {
    std::vector<engine::Ref<Object>> windows;
    for (const auto& child : root->children()) {
      if (!(m_ConnectingIcon == child.get())) windows.emplace_back(*child);
    }
    for (const auto& window : windows) engine::Destroy(*window);
  }
  m_ConnectionManagerConnecting = false;
  ShowConnecting();
}

}  // namespace app
