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

// Listens to the log of the whole program and keeps its last lines, whoever writes them.
class LogKeeper : public spdlog::sinks::base_sink<std::mutex> {
 public:
  static constexpr std::size_t kMostLines = 2000, kLongestLine = 15000;

  // Begins to listen at the first call: before other threads write.
  static LogKeeper& instance();

  // The newest first.
  std::vector<LogLine> Lines(const std::vector<LogKind>& kinds);
  std::optional<LogLine> Last();
  void Clear();
  int edition() const { return edition_; }  // rises with every change

 private:
  void sink_it_(const spdlog::details::log_msg& message) override;
  void flush_() override {}

  std::deque<LogLine> lines_;
  std::atomic<int> edition_ = 0;
};

}  // namespace devtools
