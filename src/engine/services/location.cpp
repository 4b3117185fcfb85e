#include "engine/services/location.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cinttypes>
#include <cmath>
#include <cstdio>
#include <glm/geometric.hpp>
#include <limits>
#include <sstream>

#include "engine/files/files.h"
#include "engine/scene/engine.h"

namespace engine {

namespace {

constexpr std::size_t kMostStored = 10000;  // fixes, enough for more than a day
constexpr char kStore[] = "fixes.csv", kPlace[] = "place", kAbroad[] = "laid";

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

Location::Location(Engine& engine, std::unique_ptr<FixSource> source, std::filesystem::path folder,
                   UnixClock clock)
    : updating_(engine.At(Moment::Input, [this] { Update(); })),
      source_(std::move(source)),
      folder_(std::move(folder)),
      clock_(std::move(clock)),
      abroad_(folder_ / kAbroad),
      walk_{LastPlace(folder_).value_or(GeoPoint())} {
  std::int64_t told = 0;
  std::sscanf(ReadFile(folder_ / kPlace).value_or("").c_str(), "%*f,%*f %" SCNd64 " %" SCNd64, &told,
              &recordedUntil_);
  abroad_.told = std::max(abroad_.told, told);
  kept_ = {walk_.place, abroad_.told, recordedUntil_};
  std::istringstream lines(ReadFile(folder_ / kStore).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    StoredFix fix;
    int inFront = 0;
    const int read = std::sscanf(line.c_str(), "%" SCNd64 ",%lf,%lf,%d", &fix.time, &fix.place.longitude,
                                 &fix.place.latitude, &inFront);
    fix.inFront = inFront != 0;
    if (read == 4 && fix.time > 0) stored_.push_back(fix);
  }
}

Location::~Location() { KeepPlace(); }

std::optional<GeoPoint> Location::LastPlace(const std::filesystem::path& folder) {
  GeoPoint place;
  const std::string text = ReadFile(folder / kPlace).value_or("");
  const bool isRead = std::sscanf(text.c_str(), "%lf,%lf", &place.latitude, &place.longitude) == 2 &&
                      std::abs(place.latitude) <= 85 && std::abs(place.longitude) <= 180;
  return isRead ? std::optional(place) : std::nullopt;
}

// Saves the player's place if it has changed. As this happens every second, it only overwrites a few bytes.
void Location::KeepPlace() {
  const Kept now{walk_.place, abroad_.told, recordedUntil_};
  if (std::exchange(kept_, now) == now) return;
  Overwrite(folder_ / kPlace, fmt::format("{:+011.7f},{:+012.7f} {:013} {:013}\n", now.place.latitude,
                                          now.place.longitude, now.told, now.recordedUntil));
}

void Location::GoOnFrom(const GeoPoint& end, std::int64_t time, bool isNewPlayer) {
  constexpr double kThere = 100;  // metres; a player who is this near stays where they are
  constexpr std::int64_t kLongAgo = 2 * 24 * 60 * 60 * 1000;
  const bool isPast = time <= recordedUntil_ || (!isNewPlayer && time + kLongAgo < clock_());
  if (!isSteered() || isPast || abroad_.IsOutside(end)) return;
  recordedUntil_ = time;
  if (glm::length(Way(walk_.place, end)) < kThere) return;
  source_->MoveTo(end);
  walk_.place = end;
}

void Location::SetArea(Abroad::Area area) {
  abroad_.area = std::move(area);
  Update();  // the current fix wasn't moved into the area yet
}

void Location::Stop() {
  KeepPlace();
  running_ = false;
  fix_ = {};
}

Location::Status Location::GetStatus() const {
  if (!running_) return Status::Stopped;
  if (source_ == nullptr || source_->fault() != FixSource::Fault::None) return Status::Failed;
  return fix_.time == 0 ? Status::Starting : Status::Running;
}

void Location::Update() {
  if (!running_ || source_ == nullptr) return;
  constexpr std::int64_t kKeepEvery = 1000;  // milliseconds; so much is lost if the game is killed
  const std::int64_t now = clock_();
  setBack_ += std::max<std::int64_t>(asked_ - now, 0);  // the clock was set back, but times for At must rise
  asked_ = now;
  fix_ = source_->At(now + setBack_).value_or(Fix());
  if (fix_.time != 0) {
    fix_.time -= setBack_;
    abroad_.Lay(fix_, walk_);
  }
  if (std::abs(now - keptAt_) >= kKeepEvery) {
    keptAt_ = now;
    KeepPlace();
  }
  if (storeEvery_ == 0 || now < storeNext_) return;
  if (now >= storeUntil_) {
    storeEvery_ = 0;
    return;
  }
  storeNext_ = now + storeEvery_;
  Store(false);
}

void Location::SetBackgroundMode(bool on, int seconds, std::int64_t remain) {
  storeEvery_ = on ? std::max(seconds, 1) * std::int64_t{1000} : 0;
  storeNext_ = clock_();
  storeUntil_ = remain > 0 ? storeNext_ + remain * 1000 : std::numeric_limits<std::int64_t>::max();
}

void Location::Store(bool inFront) {
  if (fix_.time == 0 || (!stored_.empty() && stored_.back().time == fix_.time)) return;
  stored_.push_back({fix_.time, fix_.place, inFront});
  if (stored_.size() > kMostStored) stored_.pop_front();
  Save();
}

std::vector<StoredFix> Location::GetBackgroundLocations(int count) const {
  return {stored_.begin(), stored_.begin() + std::clamp<std::ptrdiff_t>(count, 0, std::ssize(stored_))};
}

void Location::DeleteBackgroundLocations(std::int64_t milliseconds, bool including) {
  std::erase_if(stored_, [&](const StoredFix& s) {
    return s.time < milliseconds || (including && s.time == milliseconds);
  });
  Save();
}

void Location::Save() const {
  std::string text;
  for (const StoredFix& s : stored_) {
    text += fmt::format("{},{:.7f},{:.7f},{:d}\n", s.time, s.place.longitude, s.place.latitude, s.inFront);
  }
  WriteFile(folder_ / kStore, text);
}

}  // namespace engine
