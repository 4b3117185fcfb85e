#include "network/request/network_window.h"

#include <algorithm>
#include <vector>

#include "engine/scene/event.h"
#include "engine/services/services.h"
#include "framework/objects/call.h"
#include "network/request/ban_status.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"

namespace network {
namespace {

using Type = NetworkWindow::Type;
using Category = NetworkWindow::Category;

Category CategoryOf(Type type) {
  if (type == Type::Retry) return Category::Retry;
  if (type == Type::Warning) return Category::Warning;
  return Category::ReturnTitle;
}

bool ShowsCode(Type type) { return type == Type::Error || type == Type::Retry; }

}  // namespace

void NetworkWindow::Create() {
  m_List.emplace();
  m_ShowWindow = false;
}

void NetworkWindow::Destroy() {
  m_List.reset();
  m_ShowWindow = false;
  framework::Call(hooks.clearDialogs);
}

void NetworkWindow::Entry(ErrorInfo errorInfo, Type type, std::function<void()> callback) {
  if (m_List) m_List->push_back({std::move(errorInfo), type, std::move(callback)});
}

void NetworkWindow::ShowWindow() {
  if (m_ShowWindow || !m_List || m_List->empty() || !hooks.showDialog) return;
  const auto& [errorInfo, type, callback] = m_List->front();
  m_ShowWindow = true;
  hooks.showDialog(
      {type, errorInfo.message, ShowsCode(type) && errorInfo.codeNotification ? errorInfo.code : ""},
      framework::WhileAlive(*this, [this, type = type] { OnClose(type); }));
}

void NetworkWindow::OnClose(Type type) {
  if (!m_ShowWindow) return;
  CallBackRemove(CategoryOf(type));
  if (type == Type::AppVersion) {
    engine::Services::Current().device->OpenAddress(NetworkConfig::storeEndpoint);
  }
  if (CategoryOf(type) == Category::ReturnTitle) framework::Call(hooks.hotReset);
  m_ShowWindow = false;
}

void NetworkWindow::CallBackRemove(Category category) {
  if (!m_List) return;
  const auto answered = std::stable_partition(
      m_List->begin(), m_List->end(),
      [category](const Request& request) { return CategoryOf(request.type) != category; });
  std::vector<std::function<void()>> callbacks;
  for (auto request = answered; request != m_List->end(); ++request) callbacks.push_back(request->callback);
  m_List->erase(answered, m_List->end());

  const auto run = [callbacks = std::move(callbacks)] {
    for (const auto& callback : callbacks) {
      engine::Try("answer to a dialog", [&] { framework::Call(callback); });
    }
  };
  if (category == Category::Warning) {
    std::make_shared<services::MyBanStatus>()->WarningDelete(run);
  } else {
    run();
  }
}

}  // namespace network
