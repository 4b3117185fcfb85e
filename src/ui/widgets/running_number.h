#pragma once

#include <cmath>
#include <cstdint>
#include <glm/common.hpp>

#include "engine/canvas/text.h"
#include "framework/text/numbers.h"

namespace ui {

// Moves to a new value within half a second, so that the player notices the change. If the target changes on
// the way, the arrival time stays the same.
template <class Value>  // a double, or a vector of doubles
class RunningValue {
 public:
  void Set(const Value& value) {
    from_ = to_ = value;
    rest_ = 0;
  }
  void RunTo(const Value& value) { to_ = value; }
  // Moves on by one frame and returns the value to show.
  Value Advance(float deltaTime) {
    if (rest_ == 0 && from_ != to_) rest_ = kSeconds;
    rest_ = std::max(rest_ - deltaTime, 0.f);
    if (rest_ == 0) from_ = to_;
    return glm::mix(from_, to_, 1. - rest_ / kSeconds);
  }

 private:
  static constexpr float kSeconds = .5f;

  Value from_{0}, to_{0};
  float rest_ = 0;  // seconds until the new value is reached
};

// Shows a running number in the label of its object.
class RunningNumber : public engine::Component {
 public:
  void Set(std::int64_t value) {
    value_.Set(static_cast<double>(value));
    isSet_ = true;
    OnUpdate();
  }
  // Runs to a value. The first value is shown immediately.
  void RunTo(std::int64_t value) {
    if (isSet_) return value_.RunTo(static_cast<double>(value));
    Set(value);
  }

  void OnUpdate() override {
    if (!isSet_) return;
    const double value = value_.Advance(engine::Engine::Current().clock().delta);
    object().Get<engine::Text>()->SetText(framework::GroupDigits(std::floor(value)));
  }

 private:
  RunningValue<double> value_;
  bool isSet_ = false;
};

}  // namespace ui
