#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <glm/vec2.hpp>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/geo/geo_point.h"

namespace engine {

// One position of the player.
struct Fix {
  std::int64_t time = 0;  // Unix milliseconds
  GeoPoint place;
  float heading = 0;  // degrees from north to east
};

// Where a new player without a track begins: at the old canal of Kurashiki.
inline constexpr GeoPoint kHomeTown{34.5960, 133.7716};

// Where positions come from, in place of a phone's receiver.
class FixSource {
 public:
  virtual ~FixSource() = default;
  // The newest fix at that moment; none while there is none yet. The moments asked for never go back.
  virtual std::optional<Fix> At(std::int64_t now) = 0;
};

// Walks where the player steers, with one fix a second.
class Walker final : public FixSource {
 public:
  struct Steering {
    glm::vec2 direction{0};  // x east, y north; its length doesn't matter
    bool fast = false;
  };
  static constexpr double kPace = 1.4, kFastPace = 4;  // metres a second

  Walker(const GeoPoint& start, std::function<Steering()> steer);
  std::optional<Fix> At(std::int64_t now) override;

 private:
  Fix now_, told_;
  std::function<Steering()> steer_;
};

// Walks a recorded track from its first to its last point, with the track's own times from now on. At its end
// the player stands still.
class Track final : public FixSource {
 public:
  // Throws std::runtime_error with the file and the reason when there is no track in it.
  static Track Load(const std::filesystem::path& gpxFile);
  explicit Track(std::string_view gpx);

  std::optional<Fix> At(std::int64_t now) override;
  const std::vector<Fix>& points() const { return points_; }

 private:
  std::vector<Fix> points_;  // at least one, each later than the one before
  std::size_t next_ = 0;
  std::int64_t shift_ = 0;  // from the track's times to ours
};

// Metres to the north and to the east in one degree.
struct DegreeSize {
  double north, east;
};
DegreeSize DegreeAt(double latitude);

}  // namespace engine
