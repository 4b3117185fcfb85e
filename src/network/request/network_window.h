#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "framework/objects/singleton.h"
#include "network/request/error_info.h"

namespace network {

// Shows the dialogs of failed requests, one at a time and in order. Closing a dialog answers all requests of
// its category, so that a burst of failures costs the player only one dialog. One object of the first scene
// owns it.
class NetworkWindow : public framework::SingletonBehaviour<NetworkWindow> {
 public:
  enum class Type {
    Error = 1,
    Retry,
    Warning,
    Ban,
    Maintenance,
    AppVersion,
    RefreshSession,
    ServerUpgraded,
    Max
  };
  enum class Category { ReturnTitle = 1, Retry, Warning, Max };

  // The contents of a dialog.
  struct Dialog {
    Type type;
    std::string message;
    std::string code;  // empty: none is shown
  };

  // Create and delete the queue of dialogs. Entries are dropped while there is no queue.
  void Create();
  void Destroy();

  // Queues a dialog. `callback` runs when the player closes it. For a Warning, it runs only after the server
  // has withdrawn the warning, and sends the request again.
  void Entry(ErrorInfo errorInfo, Type type, std::function<void()> callback = nullptr);

  bool showWindow() const { return showWindow_; }
  void OnUpdate() override { ShowWindow(); }

 private:
  struct Request {
    ErrorInfo errorInfo;
    Type type;
    std::function<void()> callback;
  };

  void ShowWindow();
  void OnClose(Type type);
  void AnswerAll(Category category);

  bool showWindow_ = false;
  std::optional<std::deque<Request>> requests_;
};

}  // namespace network
