#include <algorithm>
#include <charconv>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vec2.hpp>
#include <pugixml.hpp>
#include <stdexcept>
#include <string>

#include "engine/dates/read_time.h"
#include "engine/files/files.h"
#include "engine/services/fixes.h"

namespace engine {

namespace {

std::optional<double> Number(std::string_view text) {
  double value;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return std::nullopt;
  return value;
}

std::string_view Name(const pugi::xml_node& node) {
  const std::string_view name = node.name();
  return name.substr(name.find(':') + 1);  // the name without its namespace prefix
}

std::string_view TimeOf(const pugi::xml_node& point) {
  const auto time = point.find_child([](const pugi::xml_node& child) { return Name(child) == "time"; });
  return time.child_value();
}

// Returns the points of all tracks and routes, in the order of the file. Points without a time have time 0.
// If a recorder has left the file unfinished, returns all points that can be read.
std::vector<Fix> PointsOf(std::string_view gpx, std::chrono::seconds ahead = {}) {
  // An unfinished file may end within a time, and the rest would be another time. This makes it unreadable,
  // also if a character has two bytes.
  std::string text = std::string(gpx) + "??";
  std::vector<Fix> points;
  pugi::xml_document file;
  file.load_buffer_inplace(text.data(), text.size(), pugi::parse_default | pugi::parse_trim_pcdata);
  for (const pugi::xpath_node& found :
       file.select_nodes("//*[local-name()='trkpt' or local-name()='rtept']")) {
    const pugi::xml_node point = found.node();
    const auto latitude = Number(point.attribute("lat").value());
    const auto longitude = Number(point.attribute("lon").value());
    if (!latitude || !longitude || std::abs(*latitude) > 85 || std::abs(*longitude) > 180) continue;
    const auto time = ReadTime(TimeOf(point), ahead);
    points.push_back({time ? time->time_since_epoch().count() : 0, {*latitude, *longitude}});
  }
  return points;
}

// Gives a time to points that have none. Between two points with times, it is proportional to the distance.
// Everywhere else, and on a drawn route without any times, it assumes walking pace.
void FillTimes(std::vector<Fix>& points) {
  std::vector<double> metres(points.size());  // distance from the start
  for (std::size_t i = 1; i < points.size(); ++i)
    metres[i] = metres[i - 1] + glm::length(Way(points[i - 1].place, points[i].place));

  std::size_t begin = 0;  // first of several points without a time
  for (std::size_t end = 0; end <= points.size(); ++end) {
    if (end < points.size() && points[end].time == 0) continue;
    const bool isAfter = begin > 0, isBefore = end < points.size();
    const std::size_t known = isAfter ? begin - 1 : isBefore ? end : 0;
    const std::int64_t time = points.empty() ? 0 : points[known].time;
    double pace = 1000 / Walker::kPace;  // milliseconds a metre
    if (isAfter && isBefore && metres[end] > metres[known])
      pace = static_cast<double>(points[end].time - time) / (metres[end] - metres[known]);
    for (std::size_t i = begin; i < end; ++i)
      points[i].time = time + std::llround((metres[i] - metres[known]) * pace);
    begin = end + 1;
  }
}

}  // namespace

Track Track::Load(const std::filesystem::path& gpxFile) {
  const auto text = ReadFile(gpxFile);
  if (!text) throw std::runtime_error("the track " + gpxFile.string() + " can't be opened");
  try {
    return Track(*text);
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(gpxFile.string() + " " + error.what());
  }
}

Track::Track(std::string_view gpx) {
  std::vector<Fix> points = PointsOf(gpx);
  FillTimes(points);
  for (Fix& point : points) {
    if (!points_.empty()) {
      const Fix& last = points_.back();
      if (point.time <= last.time) continue;
      point.heading = last.heading;
      const glm::dvec2 way = Way(last.place, point.place);
      if (way != glm::dvec2(0)) {
        point.heading = static_cast<float>(glm::degrees(std::atan2(way.x, way.y)));
        if (point.heading < 0) point.heading += 360;
      }
    }
    points_.push_back(point);
  }
  if (points_.empty()) throw std::runtime_error("holds no track that could be walked");
}

std::optional<Fix> Track::At(std::int64_t now) {
  if (next_ == 0) shift_ = now - points_.front().time;
  while (next_ < points_.size() && points_[next_].time + shift_ <= now) ++next_;
  Fix fix = points_[next_ - 1];
  fix.time += shift_;
  if (next_ == points_.size()) fix.time += (now - fix.time) / 1000 * 1000;  // at the end: one fix per second
  return fix;
}

// ---- Recorded walks

RecordedWalk RecordedWalk::Load(const std::filesystem::path& gpxFile, std::chrono::seconds ahead) {
  constexpr std::uintmax_t kMostBytes = 500'000'000;  // a day with ten points a second is half of that
  std::error_code error;
  if (!std::filesystem::exists(gpxFile, error)) return {{}, Flaw::NoFile};
  const bool isFile = std::filesystem::is_regular_file(gpxFile, error);
  if (!isFile || std::filesystem::file_size(gpxFile, error) > kMostBytes) return {{}, Flaw::NoTrack};
  const auto text = ReadFile(gpxFile);
  if (!text) return {{}, Flaw::NoFile};
  return Read(*text, ahead);
}

// Sorts points by time, as the parts of a file may be in any order. Points without a time belong to a drawn
// route that was never walked, and are left out.
RecordedWalk RecordedWalk::Read(std::string_view gpx, std::chrono::seconds ahead) {
  std::vector<Fix> points = PointsOf(gpx, ahead);
  if (points.empty()) return {{}, Flaw::NoTrack};
  std::erase_if(points, [](const Fix& point) { return point.time <= 0; });
  if (points.empty()) return {{}, Flaw::NoTimes};
  std::ranges::stable_sort(points, {}, &Fix::time);
  const auto isSame = [](const Fix& a, const Fix& b) { return a.time == b.time; };
  points.erase(std::unique(points.begin(), points.end(), isSame), points.end());
  return {std::move(points)};
}

}  // namespace engine
