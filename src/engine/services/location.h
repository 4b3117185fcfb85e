#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/services/abroad.h"
#include "engine/services/fixes.h"

namespace engine {

class Engine;

// A fix kept for later.
struct StoredFix {
  std::int64_t time = 0;  // Unix milliseconds
  GeoPoint place;
  bool inFront = false;  // taken while the app was in front
  bool operator==(const StoredFix&) const = default;
};

using UnixClock = std::function<std::int64_t()>;  // milliseconds
UnixClock WallClock();
// Runs with the frames, for tests and scripted play.
UnixClock FrameClock(const Engine& engine, std::int64_t start);

// The receiver of positions, polled once a frame as a phone's is. While the app isn't in front it can keep a
// store of positions for later. What is to outlive the game lies in the folder.
class Location {
 public:
  enum class Status { Stopped, Starting, Running, Failed };

  Location(Engine& engine, std::unique_ptr<FixSource> source, std::filesystem::path folder,
           UnixClock clock = WallClock());
  ~Location();
  Location(const Location&) = delete;
  Location& operator=(const Location&) = delete;

  // Where the way had come to when the app last ended.
  static std::optional<GeoPoint> LastPlace(const std::filesystem::path& folder);

  void Start() { running_ = true; }
  void Stop();
  Status GetStatus() const;
  FixSource::Fault fault() const { return source_ ? source_->fault() : FixSource::Fault::None; }
  bool isSteered() const { return source_ && source_->isSteered(); }  // with keys
  const Fix& GetData() const { return fix_; }                         // time 0 before the first fix
  float heading() const { return fix_.heading; }                      // degrees from north to east

  // Background mode stores a fix every so many seconds, for `remain` seconds; 0 has no end.
  void SetBackgroundMode(bool on, int seconds, std::int64_t remain);
  // The oldest stored fixes.
  std::vector<StoredFix> GetBackgroundLocations(int count) const;
  // Up to a time; `including` says whether the fix of exactly that time goes too.
  void DeleteBackgroundLocations(std::int64_t milliseconds, bool including);
  void InsertCurrentLocation() { Store(true); }

  // Says where the app is used. Positions from elsewhere are laid into that area.
  void SetArea(Abroad::Area area);
  Abroad& abroad() { return abroad_; }
  const Abroad& abroad() const { return abroad_; }
  // Where the way has come to.
  const GeoPoint& place() const { return walk_.place; }
  // Whoever is abroad, now or later, walks on from there.
  void WalkOnFrom(const GeoPoint& start) { walk_.start = start; }

  // Takes positions from another source from now on. Hands over the former one.
  std::unique_ptr<FixSource> ExchangeSource(std::unique_ptr<FixSource> source) {
    return std::exchange(source_, std::move(source));
  }

 private:
  void Update();
  void Store(bool inFront);
  void Save() const;
  void KeepPlace();

  std::shared_ptr<void> updating_;
  std::unique_ptr<FixSource> source_;
  std::filesystem::path folder_;
  UnixClock clock_;
  bool running_ = false;
  Fix fix_;
  Abroad abroad_;
  Abroad::Walk walk_;
  std::pair<GeoPoint, std::int64_t> kept_;  // the place of the way, and what was told of abroad
  std::int64_t keptAt_ = 0;
  std::int64_t asked_ = 0, setBack_ = 0;  // when the source was last asked, and how far the clock went back
  std::deque<StoredFix> stored_;
  std::int64_t storeEvery_ = 0, storeNext_ = 0, storeUntil_ = 0;  // milliseconds; every 0: off
};

}  // namespace engine
