#include "engine/log/exceptions.h"

#include <spdlog/spdlog.h>

#include <mutex>
#include <unordered_map>
#include <utility>

namespace engine {

namespace {

std::mutex mutex;
std::unordered_map<std::string, int> counts;
std::function<void(const std::string&)> reportTo;

bool IsPowerOfTen(int n) {
  while (n >= 10 && n % 10 == 0) n /= 10;
  return n == 1;
}

}  // namespace

void LogException(std::string_view where, const std::exception& exception) {
  const std::lock_guard lock(mutex);
  std::string line = fmt::format("{}: {}", where, exception.what());
  const int times = ++counts[line];
  if (!IsPowerOfTen(times)) return;
  if (times > 1) line += fmt::format(" ({} times)", times);
  spdlog::error(line);
  if (reportTo) reportTo(line);
}

void ReportExceptionsTo(std::function<void(const std::string&)> listener) {
  const std::lock_guard lock(mutex);
  reportTo = std::move(listener);
}

void ForgetExceptions() {
  const std::lock_guard lock(mutex);
  counts.clear();
}

bool Try(std::string_view what, const std::function<void()>& action) {
  try {
    action();
    return true;
  } catch (const std::exception& e) {
    LogException(what, e);
    return false;
  }
}

}  // namespace engine
