#pragma once

#include <chrono>
#include <optional>
#include <string_view>

namespace engine {

// "2024-05-01T09:30:00.5Z", with a zone such as "+09:00" or "+0900", or without one: then it is universal
// time. Seconds may be missing.
std::optional<std::chrono::sys_time<std::chrono::milliseconds>> ReadTime(std::string_view text);

}  // namespace engine
