/*
 * Records log messages as a spdlog sink and hands out copies of them. The sink's mutex guards the
 * lines: spdlog holds it around sink_it_, and the reading methods take it themselves. The edition
 * rises with each change, so a reader can compare numbers before it copies the lines.
 */
#include "devtools/console/log_keeper.h"

#include <spdlog/spdlog.h>

#include <algorithm>

namespace devtools {

LogKeeper& LogKeeper::instance() {
  static const auto keeper = [] {
    auto made = std::make_shared<LogKeeper>();
    spdlog::default_logger()->sinks().push_back(made);
    return made;
  }();
  return *keeper;
}

// The base class already holds mutex_ here, and locking it again would deadlock.
void LogKeeper::sink_it_(const spdlog::details::log_msg& message) {
  const LogKind kind = message.level >= spdlog::level::err    ? LogKind::Error
                       : message.level == spdlog::level::warn ? LogKind::Warning
                                                              : LogKind::Info;
  // The payload is only a view of the logger's buffer, so its text must be copied.
  lines_.push_back(
      {kind, std::string(message.payload.data(), std::min(message.payload.size(), kLongestLine))});
  if (lines_.size() > kMostLines) lines_.pop_front();
  ++edition_;
}

std::vector<LogLine> LogKeeper::Lines(const std::vector<LogKind>& kinds) {
  std::lock_guard lock(mutex_);
  std::vector<LogLine> lines;
  std::copy_if(lines_.rbegin(), lines_.rend(), std::back_inserter(lines),
               [&](const LogLine& line) { return std::ranges::find(kinds, line.kind) != kinds.end(); });
  return lines;
}

std::optional<LogLine> LogKeeper::Last() {
  std::lock_guard lock(mutex_);
  return lines_.empty() ? std::nullopt : std::optional(lines_.back());
}

void LogKeeper::Clear() {
  std::lock_guard lock(mutex_);
  lines_.clear();
  // An emptied log counts as a change too, so that readers drop their old lines.
  ++edition_;
}

}  // namespace devtools
