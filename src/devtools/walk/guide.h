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

  explicit Guide(std::unique_ptr<engine::FixSource> source) : source_(std::move(source)) {}

  void GoTo(const engine::GeoPoint& place, double metresPerSecond);
  // Stays there whatever the source does, even if it has no position at all, until the next way.
  void StandAt(const engine::GeoPoint& place);
  void Leave();  // back to where the source says
  void Stop() { target_.reset(); }
  bool isGoing() const { return target_.has_value(); }

  std::optional<engine::Fix> At(std::int64_t now) override;
  Fault fault() const override { return standsStill_ ? Fault::None : source_->fault(); }
  bool isSteered() const override { return source_->isSteered(); }

 private:
  void StepTowardsTarget(double seconds);

  std::unique_ptr<engine::FixSource> source_;
  engine::Fix last_;
  engine::GeoPoint shift_;  // from the source's place to ours
  std::optional<engine::GeoPoint> target_;
  bool standsStill_ = false;
  double pace_ = 0;
};

}  // namespace devtools
