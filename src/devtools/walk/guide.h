#pragma once

#include <limits>
#include <memory>

#include "engine/services/fixes.h"

namespace devtools {

// A position source that shifts the positions of another one, so that the player can be anywhere. Movements
// of the other source continue from the new place: arrow keys and recorded tracks work there, too.
class Guide final : public engine::FixSource {
 public:
  static constexpr double kLeap = std::numeric_limits<double>::infinity();  // pace for an immediate arrival

  explicit Guide(std::unique_ptr<engine::FixSource> source) : source_(std::move(source)) {}

  void GoTo(const engine::GeoPoint& place, double metresPerSecond);
  // Stays at a place until the next command, even if the source moves or has no position.
  void StandAt(const engine::GeoPoint& place);
  void Leave();  // returns to the source's position
  void Stop() { target_.reset(); }
  bool isGoing() const { return target_.has_value(); }

  std::optional<engine::Fix> At(std::int64_t now) override;
  Fault fault() const override { return standsStill_ ? Fault::None : source_->fault(); }
  bool isSteered() const override { return source_->isSteered(); }
  void MoveTo(const engine::GeoPoint& place) override { GoTo(place, kLeap); }

 private:
  void StepTowardsTarget(double seconds);

  std::unique_ptr<engine::FixSource> source_;
  engine::Fix last_;
  engine::GeoPoint shift_;  // offset from the source's position to the player's
  std::optional<engine::GeoPoint> target_;
  bool standsStill_ = false;
  double pace_ = 0;
};

}  // namespace devtools
