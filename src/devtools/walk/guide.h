#pragma once

#include <limits>
#include <memory>

#include "engine/services/fixes.h"

namespace devtools {

// Leads the player away from where another source says they are. What that source does afterwards goes on
// from there, so that the arrow keys, and even a recorded track, work anywhere.
class Guide final : public engine::FixSource {
 public:
  static constexpr double kLeap = std::numeric_limits<double>::infinity();  // there with the next fix

  explicit Guide(std::unique_ptr<engine::FixSource> source) : m_Source(std::move(source)) {}

  void GoTo(const engine::GeoPoint& place, double metresPerSecond);
  // Stays there whatever the source does, even if it has no position at all, until the next way.
  void StandAt(const engine::GeoPoint& place);
  void Leave();  // back to where the source says
  void Stop() { m_Target.reset(); }
  bool isGoing() const { return m_Target.has_value(); }

  std::optional<engine::Fix> At(std::int64_t now) override;
  Fault fault() const override { return m_StandsStill ? Fault::None : m_Source->fault(); }
  bool isSteered() const override { return m_Source->isSteered(); }

 private:
  void StepTowardsTarget(double seconds);

  std::unique_ptr<engine::FixSource> m_Source;
  engine::Fix m_Last;
  engine::GeoPoint m_Shift;  // from the source's place to ours
  std::optional<engine::GeoPoint> m_Target;
  bool m_StandsStill = false;
  double m_Pace = 0;
};

}  // namespace devtools
