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
    m_From = m_To = value;
    m_Rest = 0;
  }
  void RunTo(const Value& value) { m_To = value; }
  // What to show now.
  Value Advance(float deltaTime) {
    if (m_Rest == 0 && m_From != m_To) m_Rest = kSeconds;
    m_Rest = std::max(m_Rest - deltaTime, 0.f);
    if (m_Rest == 0) m_From = m_To;
    return glm::mix(m_From, m_To, 1. - m_Rest / kSeconds);
  }

 private:
  static constexpr float kSeconds = .5f;

  Value m_From{0}, m_To{0};
  float m_Rest = 0;  // seconds
};

// Keeps a number in the label of its object.
class RunningNumber : public engine::Component {
 public:
  void Set(std::int64_t value) {
    m_Value.Set(static_cast<double>(value));
    m_IsSet = true;
    OnUpdate();
  }
  // The first one is there at once.
  void RunTo(std::int64_t value) {
    if (m_IsSet) return m_Value.RunTo(static_cast<double>(value));
    Set(value);
  }

  void OnUpdate() override {
    if (!m_IsSet) return;
    const double value = m_Value.Advance(engine::Engine::Current().clock().delta);
    object().Get<engine::Text>()->SetText(framework::GroupDigits(std::floor(value)));
  }

 private:
  RunningValue<double> m_Value;
  bool m_IsSet = false;
};

}  // namespace ui
