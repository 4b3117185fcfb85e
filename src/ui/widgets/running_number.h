#pragma once

#include <cmath>
#include <cstdint>
#include <glm/common.hpp>

#include "engine/canvas/text.h"
#include "framework/text/numbers.h"

namespace ui {

// Takes half a second to a new value, so that the player sees what changes. A value that changes again on the
// way is reached at the same time.
template <class Value>  // double, or a vector of them
class RunningValue {
 public:
  void Set(const Value& value) {
    from_ = to_ = value;
    rest_ = 0;
  }
  void RunTo(const Value& value) { to_ = value; }
  // What to show now.
  Value Advance(float deltaTime) {
    if (rest_ == 0 && from_ != to_) rest_ = kSeconds;
    rest_ = std::max(rest_ - deltaTime, 0.f);
    if (rest_ == 0) from_ = to_;
    return glm::mix(from_, to_, 1. - rest_ / kSeconds);
  }

 private:
  static constexpr float kSeconds = .5f;

  Value from_{0}, to_{0};
  float rest_ = 0;  // seconds
};

// Keeps a number in the label of its object.
class RunningNumber : public engine::Component {
 public:
  void Set(std::int64_t value) {
    value_.Set(static_cast<double>(value));
    isSet_ = true;
    OnUpdate();
  }
  // The first one is there at once.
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
