#include "devtools/walk/guide.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace devtools {

using engine::Fix;
using engine::GeoPoint;

namespace {

GeoPoint Sum(const GeoPoint& a, const GeoPoint& b) {
  return {a.latitude + b.latitude, a.longitude + b.longitude};
}
GeoPoint Difference(const GeoPoint& a, const GeoPoint& b) {
  return {a.latitude - b.latitude, a.longitude - b.longitude};
}

}  // namespace

void Guide::GoTo(const GeoPoint& place, double metresPerSecond) {
  m_Target = place;
  m_Pace = metresPerSecond;
  m_StandsStill = false;
}

void Guide::StandAt(const GeoPoint& place) {
  m_Last.place = place;
  m_StandsStill = true;
}

void Guide::Leave() {
  m_Target.reset();
  m_Shift = {};
  m_StandsStill = false;
}

std::optional<Fix> Guide::At(std::int64_t now) {
  if (m_StandsStill) {
    m_Last.time = now;
    return m_Last;
  }
  std::optional<Fix> fix = m_Source->At(now);
  if (!fix) return std::nullopt;
  if (m_Last.time == 0) m_Last = *fix;
  const double seconds = static_cast<double>(fix->time - m_Last.time) / 1000;
  if (seconds <= 0) return m_Last;
  const GeoPoint place = fix->place;
  if (m_Target) {
    fix->place = m_Last.place;
    fix->heading = m_Last.heading;
    m_Last = *fix;
    StepTowardsTarget(seconds);
    m_Shift = Difference(m_Last.place, place);
  } else {
    fix->place = Sum(place, m_Shift);
    m_Last = *fix;
  }
  return m_Last;
}

void Guide::StepTowardsTarget(double seconds) {
  const engine::DegreeSize degree = engine::DegreeAt(m_Last.place.latitude);
  const GeoPoint way = Difference(*m_Target, m_Last.place);
  const glm::dvec2 metres(way.longitude * degree.east, way.latitude * degree.north);
  if (metres != glm::dvec2(0))
    m_Last.heading = static_cast<float>(std::fmod(glm::degrees(std::atan2(metres.x, metres.y)) + 360, 360));
  const double share = m_Pace * seconds / glm::length(metres);
  if (share < 1) {
    m_Last.place = Sum(m_Last.place, {way.latitude * share, way.longitude * share});
  } else {  // not a number, when it was there already
    m_Last.place = *m_Target;
    m_Target.reset();
  }
}

}  // namespace devtools
