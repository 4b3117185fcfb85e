#include "app/links/dynamic_link_handler.h"

#include <spdlog/spdlog.h>

#include <charconv>
#include <utility>

#include "engine/address/address.h"

namespace app {

namespace {

std::string Address(std::string_view path) {
  return "https://" + DynamicLinkHandler::host + std::string(path);
}

// Returns the target that a link of the form "/to?link=TARGET" contains.
std::optional<std::string> Wrapped(const std::string& uri) {
  constexpr std::string_view kKey = "link=";
  if (!uri.starts_with(Address("/to"))) return std::nullopt;
  const std::size_t found = uri.find(kKey);
  if (found == std::string::npos) return std::nullopt;
  const std::size_t begin = found + kKey.size();
  return engine::Unescaped(std::string_view(uri).substr(begin, uri.find('&', begin) - begin));
}

bool IsAppLink(const std::string& uri) { return uri.starts_with(Address("/app/")); }

std::optional<DynamicLink> Parse(const std::string& url) {
  if (!IsAppLink(url)) {
    spdlog::info("a link that isn't ours was not followed");
    return std::nullopt;
  }
  const std::string_view rest = std::string_view(url).substr(Address("").size());
  const std::size_t mark = rest.find('?');
  if (mark == std::string_view::npos || rest.find('?', mark + 1) != std::string_view::npos)
    return std::nullopt;
  DynamicLink link{.path = std::string(rest.substr(0, mark)), .data = {}};
  for (std::string_view query = rest.substr(mark + 1); !query.empty();) {
    const std::string_view pair = query.substr(0, query.find('&'));
    const std::size_t equals = pair.find('=');
    if (equals != std::string_view::npos && equals > 0 && equals + 1 < pair.size()) {
      link.data[std::string(pair.substr(0, equals))] = pair.substr(equals + 1);
    }
    query.remove_prefix(std::min(pair.size() + 1, query.size()));
  }
  return link;
}

}  // namespace

std::optional<int> DynamicLink::Number(std::string_view key) const {
  const std::string text = Text(key);
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (text.empty() || error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

std::string DynamicLink::Text(std::string_view key) const {
  const auto found = data.find(key);
  return found != data.end() ? found->second : std::string();
}

void DynamicLinkHandler::OnReceived(const std::string& uri) {
  const std::string url = Wrapped(uri).value_or(uri);
  if (url == uri && !IsAppLink(uri)) {
    status_ = ResolveStatus::WaitResolve;
    return;
  }
  link_ = Parse(url);
  status_ = ResolveStatus::Resolved;
}

void DynamicLinkHandler::OnResolved(const std::string& url) {
  if (status_ == ResolveStatus::Resolved) return;  // the link that was opened needed no resolving
  link_ = Parse(url);
  status_ = ResolveStatus::None;
}

std::optional<DynamicLink> DynamicLinkHandler::Take() {
  return status_ == ResolveStatus::WaitResolve ? std::nullopt : std::exchange(link_, std::nullopt);
}

}  // namespace app
