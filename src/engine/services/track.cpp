#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <glm/trigonometric.hpp>
#include <stdexcept>
#include <string>

#include "engine/services/files.h"
#include "engine/services/fixes.h"

namespace engine {

namespace {

std::optional<double> Number(std::string_view text) {
  double value;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return std::nullopt;
  return value;
}

// The value of name="value" within a tag.
std::string_view Attribute(std::string_view tag, std::string_view name) {
  for (std::size_t at = tag.find(name); at != tag.npos; at = tag.find(name, at + 1)) {
    const std::size_t quote = tag.find_first_not_of(" \t\r\n=", at + name.size());
    if (at == 0 || std::string_view(" \t\r\n").find(tag[at - 1]) == tag.npos) continue;
    if (quote == tag.npos || (tag[quote] != '"' && tag[quote] != '\'')) continue;
    const std::size_t end = tag.find(tag[quote], quote + 1);
    if (end != tag.npos) return tag.substr(quote + 1, end - quote - 1);
  }
  return {};
}

// "2024-05-01T09:30:00.5Z" or with a zone such as "+09:00", in Unix milliseconds.
std::optional<std::int64_t> Time(const std::string& text) {
  std::tm day{};
  double seconds = 0;
  int read = 0;
  if (std::sscanf(text.c_str(), " %4d-%2d-%2dT%2d:%2d:%lf%n", &day.tm_year, &day.tm_mon, &day.tm_mday,
                  &day.tm_hour, &day.tm_min, &seconds, &read) != 6 ||
      !(seconds >= 0 && seconds < 61)) {
    return std::nullopt;
  }
  day.tm_year -= 1900;
  day.tm_mon -= 1;
  char sign = '+';
  int hours = 0, minutes = 0;
  std::sscanf(text.c_str() + read, "%c%2d:%2d", &sign, &hours, &minutes);
  const int zone = (hours * 60 + minutes) * (sign == '-' ? -60 : 60);
  return (static_cast<std::int64_t>(timegm(&day)) - zone) * 1000 + std::llround(seconds * 1000);
}

// Points of tracks and routes in the order of the file. Those without a time have time 0.
std::vector<Fix> Points(std::string_view gpx) {
  std::vector<Fix> points;
  bool inPoint = false;
  for (std::size_t at = gpx.find('<'); at != gpx.npos; at = gpx.find('<', at)) {
    if (gpx.substr(at).starts_with("<!--")) {
      at = gpx.find("-->", at);
      if (at == gpx.npos) break;
      continue;
    }
    const std::size_t end = gpx.find('>', at);
    if (end == gpx.npos) break;
    const std::string_view tag = gpx.substr(at + 1, end - at - 1);
    const std::string_view name = tag.substr(0, tag.find_first_of(" \t\r\n/", 1));
    if (name == "trkpt" || name == "rtept") {
      const auto latitude = Number(Attribute(tag, "lat")), longitude = Number(Attribute(tag, "lon"));
      inPoint = latitude && longitude && std::abs(*latitude) <= 85 && std::abs(*longitude) <= 180;
      if (inPoint) points.push_back({0, {*latitude, *longitude}});
      if (tag.ends_with('/')) inPoint = false;
    } else if (name == "/trkpt" || name == "/rtept") {
      inPoint = false;
    } else if (name == "time" && inPoint) {
      points.back().time = Time(std::string(gpx.substr(end + 1, gpx.find('<', end) - end - 1))).value_or(0);
    }
    at = end;
  }
  return points;
}

}  // namespace

Track Track::Load(const std::filesystem::path& gpxFile) {
  const auto text = ReadFile(gpxFile);
  if (!text) throw std::runtime_error("can't be opened");
  return Track(*text);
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
  if (points_.empty()) throw std::runtime_error("holds no track");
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
