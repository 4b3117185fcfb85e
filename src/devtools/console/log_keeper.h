#pragma once

#include <spdlog/sinks/base_sink.h>

#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace devtools {

enum class LogKind { Info, Warning, Error };

struct LogLine {
  LogKind kind;
  std::string text;
};

// Keeps the last lines of the program's log.
class LogKeeper : public spdlog::sinks::base_sink<std::mutex> {
 public:
  static constexpr std::size_t kMostLines = 2000, kLongestLine = 15000;

  // The first call starts to record. It must come before other threads write to the log.
  static LogKeeper& instance();

  // Returns the lines, newest first.
  std::vector<LogLine> Lines(const std::vector<LogKind>& kinds);
  std::optional<LogLine> Last();
  void Clear();
  int edition() const { return edition_; }  // changes with every new line

 private:
  void sink_it_(const spdlog::details::log_msg& message) override;
  void flush_() override {}

  std::deque<LogLine> lines_;
  std::atomic<int> edition_ = 0;
};

}  // namespace devtools
