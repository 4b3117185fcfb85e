#pragma once

#include <spdlog/spdlog.h>

#include <exception>
#include <string_view>
#include <utility>

// The platform's log under the names of the game's framework.
namespace Fwk::Debug {

inline void Log(std::string_view message) { spdlog::info("{}", message); }
inline void LogWarning(std::string_view message) { spdlog::warn("{}", message); }
inline void LogError(std::string_view message) { spdlog::error("{}", message); }
inline void LogException(const std::exception& exception) { LogError(exception.what()); }

template <class... Args>
void LogFormat(fmt::format_string<Args...> format, Args&&... args) {
  spdlog::info(format, std::forward<Args>(args)...);
}
template <class... Args>
void LogWarningFormat(fmt::format_string<Args...> format, Args&&... args) {
  spdlog::warn(format, std::forward<Args>(args)...);
}
template <class... Args>
void LogErrorFormat(fmt::format_string<Args...> format, Args&&... args) {
  spdlog::error(format, std::forward<Args>(args)...);
}

}  // namespace Fwk::Debug
