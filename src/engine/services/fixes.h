#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <glm/vec2.hpp>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/geo/geo_point.h"

namespace engine {

// A position of the player, as the device reports it.
struct Fix {
  std::int64_t time = 0;  // Unix milliseconds
  GeoPoint place;
  float heading = 0;    // degrees from north to east
  double accuracy = 0;  // metres that the place may be off
};

// A source of the player's positions.
class FixSource {
 public:
  virtual ~FixSource() = default;
  // Returns the newest fix at a time, or nullopt while the position is unknown. Times never decrease between
  // calls.
  virtual std::optional<Fix> At(std::int64_t now) = 0;

  // The reason why no position can be found.
  enum class Fault { None, NoGpsd, NoReceiver };
  virtual Fault fault() const { return Fault::None; }
  // Whether the player walks with the keys, and not on foot.
  virtual bool isSteered() const { return false; }
  virtual void MoveTo(const GeoPoint&) {}  // lets a steered player go on from this place
};

// Walker moves the player in the steered direction, a little with each call of At.
class Walker final : public FixSource {
 public:
  struct Steering {
    glm::vec2 direction{0};  // x east, y north; the length doesn't matter
    bool fast = false;
  };
  static constexpr double kPace = 1.4, kFastPace = 4;  // metres a second

  Walker(const GeoPoint& start, std::function<Steering()> steer);
  std::optional<Fix> At(std::int64_t now) override;
  bool isSteered() const override { return true; }
  void MoveTo(const GeoPoint& place) override { now_.place = place; }

 private:
  Fix now_;
  std::function<Steering()> steer_;
};

// Track replays a recorded track from its first to its last point, from now on and with the track's own
// intervals. At its end the player stands still.
class Track final : public FixSource {
 public:
  // Throws std::runtime_error with the file and the reason when there is no track in it.
  static Track Load(const std::filesystem::path& gpxFile);
  explicit Track(std::string_view gpx);

  std::optional<Fix> At(std::int64_t now) override;
  const std::vector<Fix>& points() const { return points_; }

 private:
  std::vector<Fix> points_;  // at least one point, each later than the one before
  std::size_t next_ = 0;
  std::int64_t shift_ = 0;  // added to the track's times to get the present ones
};

// A walk that another device has recorded.
struct RecordedWalk {
  enum class Flaw { None, NoFile, NoTrack, NoTimes };

  // Reads a GPX file, or as much as possible of an unfinished one. Times without a time zone are `ahead` of
  // UTC.
  static RecordedWalk Load(const std::filesystem::path& gpxFile, std::chrono::seconds ahead = {});
  static RecordedWalk Read(std::string_view gpx, std::chrono::seconds ahead = {});

  std::vector<Fix> fixes;  // each later than the one before
  Flaw flaw = Flaw::None;
};

// The length of one degree to the north and to the east, in metres.
struct DegreeSize {
  double north, east;
};
DegreeSize DegreeAt(double latitude);
// Returns the way between two places, in metres to the east and to the north.
glm::dvec2 Way(const GeoPoint& from, const GeoPoint& to);

}  // namespace engine
