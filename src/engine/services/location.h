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

// A position that was stored while the app was in the background, or by InsertCurrentLocation.
struct StoredFix {
  std::int64_t time = 0;  // Unix milliseconds
  GeoPoint place;
  bool inFront = false;  // taken while the app was in front
  bool operator==(const StoredFix&) const = default;
};

using UnixClock = std::function<std::int64_t()>;  // milliseconds
UnixClock WallClock();
// Returns a clock that runs with the frames, for tests and scripted play.
UnixClock FrameClock(const Engine& engine, std::int64_t start);

// Location asks its source for the player's position once a frame, as on a phone. While the app is in the
// background, it can store positions for later. The folder keeps what must survive the end of the game.
class Location {
 public:
  enum class Status { Stopped, Starting, Running, Failed };

  Location(Engine& engine, std::unique_ptr<FixSource> source, std::filesystem::path folder,
           UnixClock clock = WallClock());
  ~Location();
  Location(const Location&) = delete;
  Location& operator=(const Location&) = delete;

  // Returns the player's place when the app last ended.
  static std::optional<GeoPoint> LastPlace(const std::filesystem::path& folder);

  void Start() { running_ = true; }
  void Stop();
  Status GetStatus() const;
  FixSource::Fault fault() const { return source_ ? source_->fault() : FixSource::Fault::None; }
  bool isSteered() const { return source_ && source_->isSteered(); }  // whether the player walks with keys
  const Fix& GetData() const { return fix_; }                         // time 0 before the first fix
  float heading() const { return fix_.heading; }                      // degrees from north to east

  // Background mode stores a fix at this interval in seconds, for `remain` seconds; 0 means without end.
  void SetBackgroundMode(bool on, int seconds, std::int64_t remain);
  // Returns up to `count` stored fixes, the oldest first.
  std::vector<StoredFix> GetBackgroundLocations(int count) const;
  // Deletes the stored fixes before a time, and with `including` also the fix of exactly that time.
  void DeleteBackgroundLocations(std::int64_t milliseconds, bool including);
  void InsertCurrentLocation() { Store(true); }

  // Sets the area where the app is used. Positions from elsewhere are moved into it, see Abroad.
  void SetArea(Abroad::Area area);
  Abroad& abroad() { return abroad_; }
  const Abroad& abroad() const { return abroad_; }
  // Returns the player's last known place.
  const GeoPoint& place() const { return walk_.place; }
  // Another device has recorded a walk until `time`, in Unix milliseconds. A player who steers with keys goes
  // on from its end, unless a later walk is known, or it ended abroad. If it is some days old, only a new
  // player does, who hasn't been anywhere since.
  void GoOnFrom(const GeoPoint& end, std::int64_t time, bool isNewPlayer = false);
  // Sets where the player begins in the area when walking abroad, now or later.
  void WalkOnFrom(const GeoPoint& start) { walk_.start = start; }

  // Replaces the source of positions, and returns the former one.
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
  std::int64_t recordedUntil_ = 0;  // the time for GoOnFrom
  struct Kept {
    GeoPoint place;
    std::int64_t told = 0, recordedUntil = 0;
    bool operator==(const Kept&) const = default;
  } kept_;  // the player's place, Abroad::told and recordedUntil_, as last saved
  std::int64_t keptAt_ = 0;
  std::int64_t asked_ = 0, setBack_ = 0;  // when the source was last asked, and how far the clock went back
  std::deque<StoredFix> stored_;
  std::int64_t storeEvery_ = 0, storeNext_ = 0, storeUntil_ = 0;  // milliseconds; off if storeEvery_ is 0
};

}  // namespace engine
