#include "state/game/reading/reading.h"

#include <spdlog/spdlog.h>

#include <charconv>
#include <unordered_set>

#include "framework/clock/time_manager.h"
#include "framework/objects/call.h"
#include "network/services/game_hooks.h"

namespace state {

using framework::TimeManager;

std::int64_t Now() { return NowMilliseconds() / 1000; }

std::int64_t NowMilliseconds() {
  const TimeManager* clock = TimeManager::instance();
  return clock == nullptr ? 0 : clock->GetUnixTimeMillisecond();
}

std::chrono::local_days DayOf(std::int64_t unixTime) {
  return std::chrono::floor<std::chrono::days>(TimeManager::UnixTimeToDate(unixTime));
}

void WarnOnce(const std::string& line) {
  static std::unordered_set<std::string> written;
  if (written.insert(line).second) spdlog::warn(line);
}

std::optional<std::int64_t> ReadCount(std::string_view name, std::string_view text) {
  std::int64_t value = 0;
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, value);
  if (error == std::errc() && rest == end) return value;
  WarnOnce(fmt::format("the {} of a reply is no number", name));
  return std::nullopt;
}

std::string ServerText(int textId) {
  return textId == 0 ? "" : framework::CallOr(network::services::gameHooks.serverText, std::string(), textId);
}

}  // namespace state
