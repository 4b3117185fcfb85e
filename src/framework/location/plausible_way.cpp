#include "framework/location/plausible_way.h"

#include <algorithm>
#include <utility>

#include "framework/maths/map_math.h"

namespace framework {

std::optional<PlausibleWay::Step> PlausibleWay::Next(double now) {
  constexpr double kNear = 100, kWait = 15, kStop = 60;     // metres; seconds
  constexpr double kWalk = 2, kOnFoot = 8, kOnRails = 100;  // metres a second
  if (!m_Next) return std::nullopt;
  const double metres = m_Next->seconds > 0 ? MapMath::CalculateDistanceHubeny(m_Last, m_Next->place) : 0;
  const double speed = metres / std::max<double>({1., now - m_Time, double(m_Next->seconds)});
  const bool isRide = m_RodeAt && now < *m_RodeAt + kStop;
  if (metres > kNear && !(isRide && speed < kOnRails)) {
    if (!m_AwaySince) m_AwaySince = now;
    if (now < *m_AwaySince + kWait) return std::nullopt;
  }
  if (speed > kOnFoot) m_RodeAt = now;
  m_Time = now;
  m_AwaySince.reset();
  m_Last = m_Next->place;
  m_Next->isWalk = m_Next->seconds > 0 && speed <= kWalk;
  return std::exchange(m_Next, std::nullopt);
}

}  // namespace framework
