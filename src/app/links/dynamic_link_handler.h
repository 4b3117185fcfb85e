#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace app {

// What the app was opened with: "/app/launch", and the values behind it.
struct DynamicLink {
  std::string path;
  std::map<std::string, std::string, std::less<>> data;

  // The value as a number, or none.
  std::optional<int> Number(std::string_view key) const;
  std::string Text(std::string_view key) const;
};

// The links that the app is opened with. The messaging service tells of each as it was opened, and once more
// with where it leads when that isn't plain from the link itself. Only links of our own host count, also
// those that others lead to.
class DynamicLinkHandler {
 public:
  static inline std::string host = "walkmap.example";  // a setting of this deployment

  static void OnReceived(const std::string& uri);
  static void OnResolved(const std::string& url);

  // The boot waits while it isn't known where a link leads, and until somebody has taken it.
  static bool IsPending() { return status_ == ResolveStatus::WaitResolve || link_.has_value(); }
  static std::optional<DynamicLink> Take();

 private:
  enum class ResolveStatus { None, WaitResolve, Resolved };

  static inline ResolveStatus status_ = ResolveStatus::None;
  static inline std::optional<DynamicLink> link_;
};

}  // namespace app
