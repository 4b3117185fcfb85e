#include "tests/support/log_guard.h"

#include <gmock/gmock.h>
#include <spdlog/sinks/base_sink.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <vector>

namespace {

std::mutex mutex;
std::vector<ExpectError*> expected;
std::vector<std::string> unexpected;

class GuardSink : public spdlog::sinks::base_sink<std::mutex> {
  void sink_it_(const spdlog::details::log_msg& message) override {
    if (message.level < spdlog::level::err) return;
    const std::string text(message.payload.begin(), message.payload.end());
    std::lock_guard lock(mutex);
    for (ExpectError* e : expected) {
      if (text.find(e->part()) != std::string::npos) {
        ++e->seen;
        return;
      }
    }
    unexpected.push_back(text);
  }
  void flush_() override {}
};

class LogListener : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    std::lock_guard lock(mutex);
    unexpected.clear();
  }
  void OnTestEnd(const testing::TestInfo&) override {
    std::lock_guard lock(mutex);
    for (const std::string& line : unexpected) ADD_FAILURE() << "unexpected error in the log: " << line;
    unexpected.clear();
  }
};

}  // namespace

ExpectError::ExpectError(std::string part, Need need) : part_(std::move(part)), need_(need) {
  std::lock_guard lock(mutex);
  expected.push_back(this);
}

ExpectError::~ExpectError() {
  std::lock_guard lock(mutex);
  std::erase(expected, this);
  EXPECT_TRUE(seen > 0 || need_ == Perhaps) << "no error in the log contained: " << part_;
}

#ifdef WALKMAP_SANITIZED
// Keeps libraries loaded. Otherwise memory that the graphics driver holds until the end would count as a leak
// once the driver is unloaded.
extern "C" int dlclose(void*) { return 0; }
// The graphics driver never releases a small part of its memory.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }
#endif

int main(int argc, char** argv) {
  setenv("TZ", "Asia/Tokyo", 1);  // the time zone of the player's clock
  testing::InitGoogleMock(&argc, argv);
  spdlog::default_logger()->sinks().push_back(std::make_shared<GuardSink>());
  testing::UnitTest::GetInstance()->listeners().Append(new LogListener);
  return RUN_ALL_TESTS();
}
