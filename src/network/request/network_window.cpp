#include "network/request/network_window.h"

#include <algorithm>
#include <vector>

#include "engine/log/exceptions.h"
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
  requests_.emplace();
  showWindow_ = false;
}

void NetworkWindow::Destroy() {
  requests_.reset();
  showWindow_ = false;
  framework::Call(hooks.clearDialogs);
}

void NetworkWindow::Entry(ErrorInfo errorInfo, Type type, std::function<void()> callback) {
  if (requests_) requests_->push_back({std::move(errorInfo), type, std::move(callback)});
}

void NetworkWindow::ShowWindow() {
  if (showWindow_ || !requests_ || requests_->empty() || !hooks.showDialog) return;
  const auto& [errorInfo, type, callback] = requests_->front();
  showWindow_ = true;
  hooks.showDialog({type, errorInfo.message, ShowsCode(type) && errorInfo.showsCode ? errorInfo.code : ""},
                   framework::WhileAlive(*this, [this, type = type] { OnClose(type); }));
}

void NetworkWindow::OnClose(Type type) {
  if (!showWindow_) return;
  AnswerAll(CategoryOf(type));
  if (type == Type::AppVersion) {
    engine::Services::Current().device->OpenAddress(NetworkConfig::storeEndpoint);
  }
  if (CategoryOf(type) == Category::ReturnTitle) framework::Call(hooks.hotReset);
  showWindow_ = false;
}

void NetworkWindow::AnswerAll(Category category) {
  if (!requests_) return;
  const auto answered = std::stable_partition(
      requests_->begin(), requests_->end(),
      [category](const Request& request) { return CategoryOf(request.type) != category; });
  std::vector<std::function<void()>> callbacks;
  for (auto request = answered; request != requests_->end(); ++request)
    callbacks.push_back(request->callback);
  requests_->erase(answered, requests_->end());

  const auto run = [callbacks = std::move(callbacks)] {
    for (const auto& callback : callbacks) {
      engine::Try("answer to a dialog", [&] { framework::Call(callback); });
    }
  };
  if (category == Category::Warning) {
    std::make_shared<services::MyBanStatus>()->DeleteWarning(run);
  } else {
    run();
  }
}

}  // namespace network
