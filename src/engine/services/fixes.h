#pragma once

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

// One position of the player, as the device tells it.
struct Fix {
  std::int64_t time = 0;  // Unix milliseconds
  GeoPoint place;
  float heading = 0;    // degrees from north to east
  double accuracy = 0;  // metres that the place may be off
};

// Where a new player without a track begins: at the old canal of Kurashiki.
inline constexpr GeoPoint kHomeTown{34.5960, 133.7716};

// Where positions come from.
class FixSource {
 public:
  virtual ~FixSource() = default;
  // The newest fix at that moment; none while nobody knows. The moments asked for never go back.
  virtual std::optional<Fix> At(std::int64_t now) = 0;

  // Why there is nothing that could find a position.
  enum class Fault { None, NoGpsd, NoReceiver };
  virtual Fault fault() const { return Fault::None; }
  // The player leads the way with the keys, and not with his feet.
  virtual bool isSteered() const { return false; }
};

// Walks where the player steers, as evenly as it is asked.
class Walker final : public FixSource {
 public:
  struct Steering {
    glm::vec2 direction{0};  // x east, y north; its length doesn't matter
    bool fast = false;
  };
  static constexpr double kPace = 1.4, kFastPace = 4;  // metres a second

  Walker(const GeoPoint& start, std::function<Steering()> steer);
  std::optional<Fix> At(std::int64_t now) override;
  bool isSteered() const override { return true; }

 private:
  Fix now_;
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

// What another device has recorded of a walk.
struct RecordedWalk {
  enum class Flaw { None, NoFile, NoTrack, NoTimes };

  // Reads a GPX file; of one that was left unfinished, all that can be read.
  static RecordedWalk Load(const std::filesystem::path& gpxFile);
  static RecordedWalk Read(std::string_view gpx);

  std::vector<Fix> fixes;  // each later than the one before
  Flaw flaw = Flaw::None;
  bool isWithoutZone = false;  // its times are taken for universal ones
};

// Positions tremble, also on the spot. This one follows them as if on a lead: only as far as it must.
class SteadyPlace {
 public:
  const GeoPoint& Follow(const GeoPoint& seen, double lead);  // in metres

 private:
  std::optional<GeoPoint> place_;
};

// Metres to the north and to the east in one degree.
struct DegreeSize {
  double north, east;
};
DegreeSize DegreeAt(double latitude);
// Metres to the east and to the north.
glm::dvec2 Way(const GeoPoint& from, const GeoPoint& to);

}  // namespace engine
