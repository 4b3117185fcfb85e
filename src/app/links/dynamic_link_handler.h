#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace app {

// A link that opened the app: the path "/app/launch", and the values behind it.
struct DynamicLink {
  std::string path;
  std::map<std::string, std::string, std::less<>> data;

  // The value as a number; none if it is missing or not a number.
  std::optional<int> Number(std::string_view key) const;
  std::string Text(std::string_view key) const;
};

// Receives the links that open the app. The messaging service reports each link when it is opened, and
// reports the resolved address later if the link itself doesn't show it. Links that lead to another host than
// the game's own are ignored.
class DynamicLinkHandler {
 public:
  static inline std::string host = "walkmap.example";  // the game's own host; set it for each deployment

  static void OnReceived(const std::string& uri);
  static void OnResolved(const std::string& url);

  // True while a link is being resolved or waits to be taken. The game doesn't start until this is false.
  static bool IsPending() { return status_ == ResolveStatus::WaitResolve || link_.has_value(); }
  static std::optional<DynamicLink> Take();

 private:
  enum class ResolveStatus { None, WaitResolve, Resolved };

  static inline ResolveStatus status_ = ResolveStatus::None;
  static inline std::optional<DynamicLink> link_;
};

}  // namespace app
