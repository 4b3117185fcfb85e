#include "ui/gestures/touch_receiver.h"

#include <glm/geometric.hpp>

#include "engine/scene/now.h"

namespace ui {

using engine::Object;
using engine::PointerEvent;

void LongTapReceiver::OnPointerDown(PointerEvent& event) {
  if (!event.isPrimary()) return;
  state_ = State::Check;
  lastTapTime_ = engine::RealTime();
}

void LongTapReceiver::OnUpdate() {
  if (state_ != State::Check || onBeginLongTap.empty()) return;
  if (engine::RealTime() - lastTapTime_ <= m_LongTapDuration) return;
  state_ = State::Enabled;
  onBeginLongTap.Raise(object());
}

void LongTapReceiver::OnPointerUp(PointerEvent& event) {
  if (!event.isPrimary()) return;
  const State ended = std::exchange(state_, State::None);
  if (ended == State::Enabled) onEndLongTap.Raise(object());
  if (ended == State::Check) OnTap();
}

void TouchReceiver::AddOpen(std::function<void()> open) {
  onClick.AddFixed([open](Object&) { open(); });
  onBeginLongTap.AddFixed([open = std::move(open)](Object&) { open(); });
}

void TouchReceiver::OnInitializePotentialDrag(PointerEvent& event) {
  if (event.isPrimary()) onInitializePotentialDrag.Raise(object(), event);
}

void TouchReceiver::OnDrag(PointerEvent& event) {
  if (!event.isPrimary()) return;
  if (glm::distance(event.position, event.pressPosition) < m_DragDistanceThreshold) return;
  if (dragging_) return onDrag.Raise(object(), event);
  if (state_ == State::Enabled) return;
  state_ = State::None;
  dragging_ = true;
  onBeginDrag.Raise(object(), event);
}

void TouchReceiver::OnEndDrag(PointerEvent& event) {
  if (!event.isPrimary()) return;
  dragging_ = false;
  onEndDrag.Raise(object(), event);
}

void TouchReceiver::OnDisable() {
  LongTapReceiver::OnDisable();
  dragging_ = false;
}

}  // namespace ui
