#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "framework/objects/singleton.h"
#include "network/request/error_info.h"

namespace network {

// The dialogs that failed requests ask for, shown one at a time and in order. Closing one answers all
// requests of its category, so that a burst of failures costs the player one dialog. One object of the first
// scene owns it.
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

  // What the player gets to see.
  struct Dialog {
    Type type;
    std::string message;
    std::string code;  // empty: none is shown
  };

  // The queue exists while the game does; entries outside of that are dropped.
  void Create();
  void Destroy();

  // `callback` runs when the player closes the dialog. For a Warning it sends the request again, once the
  // server has taken the warning back.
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
