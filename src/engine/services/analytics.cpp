#include "engine/services/analytics.h"

#include <spdlog/sinks/rotating_file_sink.h>
#include <spdlog/spdlog.h>

#include <exception>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/log/exceptions.h"

namespace engine {

namespace {

constexpr std::size_t kMostBytes = 1 << 20;  // a full file is replaced by a new one; one old file is kept

LocalAnalytics* catching = nullptr;
std::terminate_handler before = nullptr;

// Opens a separate log. Returns null if its file can't be written.
std::shared_ptr<spdlog::logger> OpenLog(const std::filesystem::path& path) {
  try {
    const auto sink = std::make_shared<spdlog::sinks::rotating_file_sink_mt>(path.string(), kMostBytes, 1);
    const auto log = std::make_shared<spdlog::logger>(path.stem().string(), sink);
    log->set_pattern("%Y-%m-%dT%H:%M:%S%z %v");
    log->flush_on(spdlog::level::info);
    log->set_error_handler([told = false, path](const std::string& error) mutable {
      if (!std::exchange(told, true)) spdlog::error("{} is no longer written: {}", path.string(), error);
    });
    return log;
  } catch (const spdlog::spdlog_ex& e) {
    spdlog::error("{} can't be written: {}", path.string(), e.what());
    return nullptr;
  }
}

void Write(const std::shared_ptr<spdlog::logger>& log, const nlohmann::ordered_json& line) {
  if (log) log->info(line.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
}

[[noreturn]] void ReportAndEnd() {
  if (LocalAnalytics* analytics = std::exchange(catching, nullptr)) {
    try {
      if (const auto error = std::current_exception()) std::rethrow_exception(error);
      analytics->ReportException("ended without an exception");
    } catch (const std::exception& e) {
      analytics->ReportException(e.what());
    } catch (...) {
      analytics->ReportException("unknown exception");
    }
  }
  if (before != nullptr) before();
  std::abort();
}

}  // namespace

LocalAnalytics::LocalAnalytics(const std::filesystem::path& folder)
    : events_(OpenLog(folder / "events.log")), crashes_(OpenLog(folder / "crashes.log")) {}

LocalAnalytics::~LocalAnalytics() {
  if (catching != this) return;
  catching = nullptr;
  ReportExceptionsTo(nullptr);
}

void LocalAnalytics::Start(std::function<void(bool)> answer) {
  answers_.Post([this, answer = std::move(answer)] { answer(events_ != nullptr); });
}

void LocalAnalytics::LogEvent(const std::string& event, const std::vector<Parameter>& parameters) {
  nlohmann::ordered_json line{{"event", event}};
  for (const auto& [name, value] : parameters) {
    std::visit([&line, &name = name](const auto& v) { line[name] = v; }, value);
  }
  Write(events_, line);
}

void LocalAnalytics::SetCurrentScreen(const std::string& name, const std::string& className) {
  Write(events_, {{"screen", name}, {"class", className}});
}

void LocalAnalytics::SetUserProperty(const std::string& name, const std::string& value) {
  Write(events_, {{"property", name}, {"value", value}});
}

void LocalAnalytics::SetUserId(const std::string& id) {
  const std::lock_guard lock(userMutex_);
  userId_ = id;
}

void LocalAnalytics::ReportException(const std::string& text) {
  const std::lock_guard lock(userMutex_);
  Write(crashes_, {{"exception", text}, {"user", userId_}});
}

void LocalAnalytics::CatchExceptions() {
  ReportExceptionsTo([this](const std::string& line) { ReportException(line); });
  if (std::exchange(catching, this) == nullptr && std::get_terminate() != ReportAndEnd) {
    before = std::set_terminate(ReportAndEnd);
  }
}

}  // namespace engine
