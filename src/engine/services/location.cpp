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

constexpr std::size_t kMostStored = 10000;  // more than a day
constexpr char kStore[] = "fixes.csv", kPlace[] = "place", kLaid[] = "laid";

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
      clock_(std::move(clock)) {
  std::istringstream lines(ReadFile(folder_ / kStore).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    StoredFix fix;
    int inFront = 0;
    const int read = std::sscanf(line.c_str(), "%" SCNd64 ",%lf,%lf,%d", &fix.time, &fix.place.longitude,
                                 &fix.place.latitude, &inFront);
    fix.inFront = inFront != 0;
    if (read == 4 && fix.time > 0) stored_.push_back(fix);
  }
  std::istringstream laid(ReadFile(folder_ / kLaid).value_or(""));
  for (std::string line; std::getline(laid, line);) {
    GeoPoint begin, start;
    if (std::sscanf(line.c_str(), "%lf,%lf,%lf,%lf;", &begin.latitude, &begin.longitude, &start.latitude,
                    &start.longitude) == 4)
      laid_.emplace_back(begin, start);
  }
  laidLast_ = LastPlace(folder_).value_or(kHomeTown);
}

Location::~Location() { KeepPlace(); }

std::optional<GeoPoint> Location::LastPlace(const std::filesystem::path& folder) {
  GeoPoint place;
  const std::string text = ReadFile(folder / kPlace).value_or("");
  const bool isRead = std::sscanf(text.c_str(), "%lf,%lf", &place.latitude, &place.longitude) == 2 &&
                      std::abs(place.latitude) <= 85 && std::abs(place.longitude) <= 180;
  return isRead ? std::optional(place) : std::nullopt;
}

void Location::KeepPlace() {
  if (fix_.time == 0 || fix_.place == place_ || (isOutside && isOutside(fix_.place))) return;
  place_ = fix_.place;
  WriteFile(folder_ / kPlace, fmt::format("{:.7f},{:.7f}\n", place_.latitude, place_.longitude));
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
  constexpr std::int64_t kPlaceEvery = 10000;  // milliseconds of a way are lost when the game is killed
  const std::int64_t now = clock_();
  setBack_ += std::max<std::int64_t>(asked_ - now, 0);  // the machine's clock was set: who walks goes on
  asked_ = now;
  fix_ = source_->At(now + setBack_).value_or(Fix());
  if (fix_.time != 0) fix_.time -= setBack_;
  if (fix_.time != 0) Lay(fix_);
  if (std::abs(now - keptPlace_) >= kPlaceEvery) {
    keptPlace_ = now;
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

// Those near one that is laid already. Farther off, the same shift might lead into the sea.
std::optional<GeoPoint> Location::FindLaid(const GeoPoint& place) const {
  constexpr double kNear = 10'000;  // metres
  for (std::size_t i = laid_.size(); i-- > 0;) {
    const auto& [begin, start] = laid_[i];
    const GeoPoint there = Laid::Move(place, begin, start);
    if (glm::length(Way(begin, place)) < kNear && !isOutside(there)) return there;
  }
  return std::nullopt;
}

bool Location::Lay(Fix& fix, const std::optional<GeoPoint>& start) {
  if (!isOutside || !isOutside(fix.place)) return false;
  auto place = FindLaid(fix.place);
  if (!place) {
    if (!start && laid_.empty()) return false;
    place = start.value_or(laidLast_);
    laid_.emplace_back(fix.place, *place);
    AppendToFile(folder_ / kLaid, fmt::format("\n{:.7f},{:.7f},{:.7f},{:.7f}\n", fix.place.latitude,
                                              fix.place.longitude, place->latitude, place->longitude));
  }
  fix.place = laidLast_ = *place;
  return true;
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

std::vector<StoredFix> Location::GetBackgroundLocationDatas(int count) const {
  return {stored_.begin(), stored_.begin() + std::clamp<std::ptrdiff_t>(count, 0, std::ssize(stored_))};
}

void Location::DeleteBackgroundDatasByTime(std::int64_t milliseconds, bool including) {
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
