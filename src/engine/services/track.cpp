#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <glm/trigonometric.hpp>
#include <pugixml.hpp>
#include <stdexcept>
#include <string>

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

// "2024-05-01T09:30:00.5Z" or with a zone such as "+09:00", in Unix milliseconds.
std::optional<std::int64_t> Time(const char* text) {
  std::tm day{};
  double seconds = 0;
  int read = 0;
  if (std::sscanf(text, " %4d-%2d-%2dT%2d:%2d:%lf%n", &day.tm_year, &day.tm_mon, &day.tm_mday, &day.tm_hour,
                  &day.tm_min, &seconds, &read) != 6 ||
      !(seconds >= 0 && seconds < 61)) {
    return std::nullopt;
  }
  day.tm_year -= 1900;
  day.tm_mon -= 1;
  char sign = '+';
  int hours = 0, minutes = 0;
  std::sscanf(text + read, "%c%2d:%2d", &sign, &hours, &minutes);
  const int zone = (hours * 60 + minutes) * (sign == '-' ? -60 : 60);
  return (static_cast<std::int64_t>(timegm(&day)) - zone) * 1000 + std::llround(seconds * 1000);
}

// Points of tracks and routes in the order of the file. Those without a time have time 0. Of a file that a
// recorder left unfinished, all that can be read.
std::vector<Fix> Points(std::string_view gpx) {
  std::vector<Fix> points;
  pugi::xml_document file;
  file.load_buffer(gpx.data(), gpx.size());
  for (const pugi::xpath_node& found : file.select_nodes("//*[name()='trkpt' or name()='rtept']")) {
    const pugi::xml_node point = found.node();
    const auto latitude = Number(point.attribute("lat").value());
    const auto longitude = Number(point.attribute("lon").value());
    if (!latitude || !longitude || std::abs(*latitude) > 85 || std::abs(*longitude) > 180) continue;
    points.push_back({Time(point.child_value("time")).value_or(0), {*latitude, *longitude}});
  }
  return points;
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
  std::vector<Fix> points = Points(gpx);
  const bool timed = std::ranges::all_of(points, [](const Fix& p) { return p.time != 0; });
  for (Fix& point : points) {
    if (!timed) point.time = 0;
    if (!points_.empty()) {
      Fix& last = points_.back();
      const DegreeSize degree = DegreeAt(last.place.latitude);
      const double north = (point.place.latitude - last.place.latitude) * degree.north;
      const double east = (point.place.longitude - last.place.longitude) * degree.east;
      // A drawn route has no times: it is walked.
      if (!timed) point.time = last.time + std::llround(std::hypot(north, east) / Walker::kPace * 1000);
      if (point.time <= last.time) continue;
      point.heading = last.heading;
      if (north != 0 || east != 0) {
        point.heading = static_cast<float>(glm::degrees(std::atan2(east, north)));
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
  if (next_ == points_.size()) fix.time += (now - fix.time) / 1000 * 1000;  // stands there, a fix a second
  return fix;
}

}  // namespace engine
