/*
 * Hands requests to one replaceable plugin, and reads headers and expiry times from the replies.
 * The plugin is a CurlPlugin, built on first access, until Use puts another in its place; with a
 * null one, Send returns null.
 */
#include "framework/http/client.h"

#include <curl/curl.h>
#include <spdlog/spdlog.h>
#include <strings.h>

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <cstring>

#include "framework/http/curl_plugin.h"

namespace framework {

const char* NameOf(Method method) {
  // The order must match the enum Method, whose values serve as indices.
  constexpr const char* kNames[] = {"GET", "POST", "PUT", "DELETE"};
  return kNames[static_cast<int>(method)];
}

namespace {
std::unique_ptr<Plugin>& Current() {
  static std::unique_ptr<Plugin> plugin = std::make_unique<CurlPlugin>();
  return plugin;
}
}  // namespace

void Client::Use(std::unique_ptr<Plugin> plugin) { Current() = std::move(plugin); }

std::shared_ptr<Transfer> Client::Send(Request request) {
  return Current() != nullptr ? Current()->Send(std::move(request)) : nullptr;
}

const std::string* Transfer::Header(std::string_view name) const {
  const auto found = std::find_if(headers.rbegin(), headers.rend(), [&](const auto& header) {
    // Compares the sizes first, because strncasecmp alone would accept a longer header that starts
    // with `name`.
    return header.first.size() == name.size() &&
           strncasecmp(header.first.data(), name.data(), name.size()) == 0;
  });
  return found != headers.rend() ? &found->second : nullptr;
}

std::chrono::system_clock::time_point ExpiryOf(const Transfer& reply) {
  using std::chrono::system_clock;
  const std::string *dateText = reply.Header("date"), *control = reply.Header("cache-control");
  const std::time_t date = dateText != nullptr ? curl_getdate(dateText->c_str(), nullptr) : -1;
  const char* age = control != nullptr ? strcasestr(control->c_str(), "max-age=") : nullptr;
  if (date != -1 && age != nullptr) {
    const char* digits = std::strchr(age, '=') + 1;
    std::uint32_t seconds = 0;
    // Parsing stops at the first character that isn't a digit: "600, public" gives 600, ten
    // minutes after the date. Missing digits, a minus sign or an overflow lead to the fallback
    // below.
    if (std::from_chars(digits, control->c_str() + control->size(), seconds).ec == std::errc() &&
        seconds <= INT32_MAX) {
      return system_clock::from_time_t(date) + std::chrono::seconds(seconds);
    }
  }
  spdlog::warn("invalid cache response:{}", reply.request.url);
  return system_clock::now() + std::chrono::years(1);
}

}  // namespace framework
