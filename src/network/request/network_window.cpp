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
  list_.emplace();
  showWindow_ = false;
}

void NetworkWindow::Destroy() {
  list_.reset();
  showWindow_ = false;
  framework::Call(hooks.clearDialogs);
}

void NetworkWindow::Entry(ErrorInfo errorInfo, Type type, std::function<void()> callback) {
  if (list_) list_->push_back({std::move(errorInfo), type, std::move(callback)});
}

void NetworkWindow::ShowWindow() {
  if (showWindow_ || !list_ || list_->empty() || !hooks.showDialog) return;
  const auto& [errorInfo, type, callback] = list_->front();
  showWindow_ = true;
  hooks.showDialog(
      {type, errorInfo.message, ShowsCode(type) && errorInfo.codeNotification ? errorInfo.code : ""},
      framework::WhileAlive(*this, [this, type = type] { OnClose(type); }));
}

void NetworkWindow::OnClose(Type type) {
  if (!showWindow_) return;
  CallBackRemove(CategoryOf(type));
  if (type == Type::AppVersion) {
    engine::Services::Current().device->OpenAddress(NetworkConfig::storeEndpoint);
  }
  if (CategoryOf(type) == Category::ReturnTitle) framework::Call(hooks.hotReset);
  showWindow_ = false;
}

void NetworkWindow::CallBackRemove(Category category) {
  if (!list_) return;
  const auto answered = std::stable_partition(
      list_->begin(), list_->end(),
      [category](const Request& request) { return CategoryOf(request.type) != category; });
  std::vector<std::function<void()>> callbacks;
  for (auto request = answered; request != list_->end(); ++request) callbacks.push_back(request->callback);
  list_->erase(answered, list_->end());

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
