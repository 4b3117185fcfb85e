#include "engine/services/location.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cinttypes>
#include <cstdio>
#include <limits>
#include <sstream>

#include "engine/files/files.h"
#include "engine/scene/engine.h"

namespace engine {

namespace {

constexpr std::size_t kMostStored = 10000;  // more than a day

}  // namespace

UnixClock WallClock() {
  return [] {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
  };
}

UnixClock FrameClock(const Engine& engine, std::int64_t start) {
  return [&engine, start] { return start + static_cast<std::int64_t>(engine.clock().realtime * 1000 + 0.5); };
}

SimulatedLocation::SimulatedLocation(Engine& engine, std::unique_ptr<FixSource> source,
                                     std::filesystem::path storeFile, UnixClock clock)
    : updating_(engine.At(Moment::Input, [this] { Update(); })),
      source_(std::move(source)),
      storeFile_(std::move(storeFile)),
      clock_(std::move(clock)) {
  std::istringstream lines(ReadFile(storeFile_).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    StoredFix fix;
    int inFront = 0;
    const int read = std::sscanf(line.c_str(), "%" SCNd64 ",%lf,%lf,%d", &fix.time, &fix.place.longitude,
                                 &fix.place.latitude, &inFront);
    fix.inFront = inFront != 0;
    if (read == 4 && fix.time > 0) stored_.push_back(fix);
  }
}

void SimulatedLocation::Start(int, float, bool) { running_ = true; }

void SimulatedLocation::Stop() {
  running_ = false;
  fix_ = {};
}

Location::Status SimulatedLocation::GetStatus() {
  if (!running_) return Status::Stopped;
  if (source_ == nullptr) return Status::Failed;
  return fix_.time == 0 ? Status::Starting : Status::Running;
}

void SimulatedLocation::Update() {
  if (!running_ || source_ == nullptr) return;
  const std::int64_t now = clock_();
  if (const std::int64_t back = asked_ - now; back > 0) {  // the machine's clock was set: who walks goes on
    setBack_ += back;
    storeNext_ -= back;
    storeUntil_ -= back;
  }
  asked_ = now;
  if (auto fix = source_->At(now + setBack_)) {
    fix->time -= setBack_;
    fix_ = *fix;
  }
  if (storeEvery_ == 0 || now < storeNext_) return;
  if (now >= storeUntil_) {
    storeEvery_ = 0;
    return;
  }
  storeNext_ = now + storeEvery_;
  Store(false);
}

void SimulatedLocation::SetBackgroundMode(bool on, int seconds, std::int64_t remain) {
  storeEvery_ = on ? std::max(seconds, 1) * std::int64_t{1000} : 0;
  storeNext_ = clock_();
  storeUntil_ = remain > 0 ? storeNext_ + remain * 1000 : std::numeric_limits<std::int64_t>::max();
}

void SimulatedLocation::Store(bool inFront) {
  if (fix_.time == 0) return;
  if (!stored_.empty()) {
    const std::int64_t ahead = stored_.back().time - clock_();  // of a clock that has been set back since
    for (StoredFix& s : stored_) s.time -= std::max<std::int64_t>(ahead, 0);
    if (stored_.back().time >= fix_.time) return;
  }
  stored_.push_back({fix_.time, fix_.place, inFront});
  if (stored_.size() > kMostStored) stored_.pop_front();
  Save();
}

void SimulatedLocation::InsertCurrentLocationData() { Store(true); }

std::vector<StoredFix> SimulatedLocation::GetBackgroundLocationDatas(int count) {
  return {stored_.begin(), stored_.begin() + std::clamp<std::ptrdiff_t>(count, 0, std::ssize(stored_))};
}

void SimulatedLocation::DeleteBackgroundDatasByTime(std::int64_t milliseconds, bool including) {
  std::erase_if(stored_, [&](const StoredFix& s) {
    return s.time < milliseconds || (including && s.time == milliseconds);
  });
  Save();
}

void SimulatedLocation::Save() const {
  std::string text;
  for (const StoredFix& s : stored_) {
    text += fmt::format("{},{:.7f},{:.7f},{:d}\n", s.time, s.place.longitude, s.place.latitude, s.inFront);
  }
  WriteFile(storeFile_, text);
}

}  // namespace engine
