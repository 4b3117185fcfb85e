#pragma once

#include <chrono>
#include <optional>
#include <string_view>

namespace engine {

// Parses a time such as "2024-05-01T09:30:00.5Z". The zone may also be written as "+09:00" or "+0900"; if
// there is none, the time is `ahead` of UTC. Seconds may be missing.
std::optional<std::chrono::sys_time<std::chrono::milliseconds>> ReadTime(std::string_view text,
                                                                         std::chrono::seconds ahead = {});

}  // namespace engine
