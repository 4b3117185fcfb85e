#include "network/request/request_header.h"

#include <fmt/format.h>

#include <cctype>
#include <chrono>

#include "engine/services/services.h"
#include "framework/records/value_text.h"
#include "framework/text/sha256.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"

namespace network::RequestHeader {
namespace {

constexpr char kLocationTime[] = "x-location-time";

std::string_view WithoutScheme(std::string_view url) {
  std::size_t end = 0;
  while (end < url.size() && (std::isalnum(static_cast<unsigned char>(url[end])) || url[end] == '_')) ++end;
  return end > 0 && url.substr(end).starts_with("://") ? url.substr(end + 3) : url;
}

std::string DeviceTime() {
  using namespace std::chrono;
  return fmt::format("{}", duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

}  // namespace

std::string GetLanguage() { return hooks.language(); }

Headers CreateCommonHeader(const std::string&) {
  const engine::DeviceFacts& device = engine::Services::Current().device->facts();
  return {{"Accept-Language", GetLanguage()},
          {"User-Agent", fmt::format("{}-android/{} ({}; {})", NetworkConfig::productName, device.version,
                                     device.model, device.system)}};
}

Headers CreateApiHeader(const std::string& cookie) {
  const save::Account& user = *hooks.account;
  Headers headers = CreateCommonHeader(cookie);
  headers["Content-Type"] = "application/json";
  headers["X-UUID"] = user.uuid;
  headers["X-Player-Id"] = user.playerId;
  if (!cookie.empty()) headers["Cookie"] = cookie;
  return headers;
}

std::string GetLocation() {
  const auto position = hooks.location().position;
  if (!position) return "0.0,0.0";
  return framework::NumberText(position->latitude, 15) + "," + framework::NumberText(position->longitude, 15);
}

std::string GetLocationTime() { return fmt::format("{}", hooks.location().time); }

Headers CreateLocationHeader() { return {{"x-location", GetLocation()}, {kLocationTime, GetLocationTime()}}; }

Headers SignedHeader(std::string_view url, std::string_view bodyToSign, const std::string& requestId,
                     Headers headers) {
  if (!requestId.empty()) headers["x-qmr-request-id"] = requestId;
  const std::string& secret = hooks.account->secretKey();
  if (secret.empty()) return headers;  // without a player, there is no secret to sign with
  std::string& time = headers[kLocationTime];
  if (time == "0") time = DeviceTime();
  headers["x-signature"] =
      framework::Sha256(fmt::format("{}{}{}{}", WithoutScheme(url), bodyToSign, secret, time));
  return headers;
}

}  // namespace network::RequestHeader
