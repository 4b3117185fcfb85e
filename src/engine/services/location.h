#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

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

// The receiver of positions, polled once a frame as the phone's is. While the app isn't in front it can keep
// a store of positions for later.
class Location {
 public:
  enum class Status { Stopped, Starting, Running, Failed };

  virtual ~Location() = default;
  virtual void Create() = 0;
  virtual void Destroy() = 0;
  virtual void Start(int seconds, float metres, bool background) = 0;
  virtual void Stop() = 0;
  virtual Status GetStatus() = 0;
  virtual FixSource::Fault fault() const { return FixSource::Fault::None; }  // of one that has failed
  virtual bool isSteered() const { return false; }                           // with keys
  virtual Fix GetData() = 0;                                                 // time 0 before the first fix
  // Background mode stores a fix every so many seconds, for `remain` seconds; 0 has no end.
  virtual void SetBackgroundMode(bool on, int seconds, std::int64_t remain) = 0;
  // The oldest stored fixes.
  virtual std::vector<StoredFix> GetBackgroundLocationDatas(int count) = 0;
  // Up to a time; `including` says whether the fix of exactly that time goes too.
  virtual void DeleteBackgroundDatasByTime(std::int64_t milliseconds, bool including) = 0;
  virtual void InsertCurrentLocationData() = 0;
  virtual float heading() const = 0;  // degrees from north to east
};

using UnixClock = std::function<std::int64_t()>;  // milliseconds
UnixClock WallClock();
// Runs with the frames, for tests and scripted play.
UnixClock FrameClock(const Engine& engine, std::int64_t start);

// Positions from a walker or a track. What is to outlive the game lies in the folder.
class SimulatedLocation final : public Location {
 public:
  SimulatedLocation(Engine& engine, std::unique_ptr<FixSource> source, std::filesystem::path folder,
                    UnixClock clock = WallClock());
  ~SimulatedLocation() override;

  // Where the way ended that led here before.
  static std::optional<GeoPoint> LastPlace(const std::filesystem::path& folder);

  void Create() override {}
  void Destroy() override { Stop(); }
  void Start(int seconds, float metres, bool background) override;
  void Stop() override;
  Status GetStatus() override;
  FixSource::Fault fault() const override { return source_ ? source_->fault() : FixSource::Fault::None; }
  bool isSteered() const override { return source_ && source_->isSteered(); }
  Fix GetData() override { return fix_; }
  void SetBackgroundMode(bool on, int seconds, std::int64_t remain) override;
  std::vector<StoredFix> GetBackgroundLocationDatas(int count) override;
  void DeleteBackgroundDatasByTime(std::int64_t milliseconds, bool including) override;
  void InsertCurrentLocationData() override;
  float heading() const override { return fix_.heading; }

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
  GeoPoint place_;                        // the last one, as it is kept
  std::int64_t keptPlace_ = 0;            // when that was
  std::int64_t asked_ = 0, setBack_ = 0;  // when the source was last asked, and how far the clock went back
  std::deque<StoredFix> stored_;
  std::int64_t storeEvery_ = 0, storeNext_ = 0, storeUntil_ = 0;  // milliseconds; every 0: off
};

}  // namespace engine
