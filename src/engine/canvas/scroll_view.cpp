#include "engine/canvas/scroll_view.h"

#include <cmath>

#include "engine/scene/maths.h"

namespace engine {

namespace {

constexpr float kSlack = .01f;          // units; smaller moves don't count
constexpr float kRubber = .55f;         // share of a short pull beyond the edge that the content follows
constexpr float kLeastWay = .5f;        // units; a shorter remaining distance is scrolled in one step
constexpr float kLeastSpeed = 1;        // units per second; anything slower stops
constexpr float kReportedMove = 1e-5f;  // units; smaller moves aren't reported
constexpr float kWheelTime = .04f;  // smoothing time in seconds: the content follows the wheel within 0.1 s
constexpr float kFingerGrip = 10, kMouseGrip = 30;

// Returns how far the content is shown beyond its edge when it is pulled this far. It moves ever more slowly,
// and never further than the view's length.
float Rubber(float overshoot, float view) {
  return (1 - 1 / (std::abs(overshoot) * kRubber / view + 1)) * view * (overshoot < 0 ? -1 : 1);
}

bool Differ(const Area& a, const Area& b) {
  const auto far = [](glm::vec2 d) { return std::abs(d.x) > kReportedMove || std::abs(d.y) > kReportedMove; };
  return far(a.min - b.min) || far(a.max - b.max);
}

}  // namespace

Rect& ScrollView::view() const { return viewport ? *viewport : RectOf(object()); }

// ---- Where things are

Area ScrollView::MeasureContent() const {
  if (!content) return {};
  Area bounds{glm::vec2(INFINITY), glm::vec2(-INFINITY)};
  for (const glm::vec3& corner : content->corners()) {
    const glm::vec2 local = view().object().InverseTransformPoint(corner);
    bounds = {glm::min(bounds.min, local), glm::max(bounds.max, local)};
  }
  return bounds;
}

void ScrollView::UpdateBounds() {
  viewBounds_ = view().area();
  contentBounds_ = MeasureContent();
  if (!content) return;
  // Content that is shorter than the view counts as filling it, extended from its pivot.
  const glm::vec2 excess = glm::max(viewBounds_.size() - contentBounds_.size(), glm::vec2(0));
  contentBounds_.min -= excess * content->pivot();
  contentBounds_.max += excess * (1.f - content->pivot());
}

glm::vec2 ScrollView::CalculateOffset(glm::vec2 delta) const {
  glm::vec2 offset(0);
  if (movement == Movement::Unrestricted) return offset;
  const glm::vec2 low = viewBounds_.min - contentBounds_.min - delta,
                  high = viewBounds_.max - contentBounds_.max - delta;
  if (scrolls[0]) offset.x = low.x < -edgeTolerance ? low.x : high.x > edgeTolerance ? high.x : 0;
  if (scrolls[1]) offset.y = high.y > edgeTolerance ? high.y : low.y < -edgeTolerance ? low.y : 0;
  return offset;
}

void ScrollView::SetContentAnchoredPosition(glm::vec2 position) {
  const glm::vec2 now = content->anchoredPosition();
  for (int axis : {0, 1}) {
    if (!scrolls[axis]) position[axis] = now[axis];
  }
  if (position == now) return;
  content->SetAnchoredPosition(position);
  UpdateBounds();
}

float ScrollView::normalizedPosition(int axis) {
  UpdateBounds();
  const float hidden = contentBounds_.size()[axis] - viewBounds_.size()[axis];
  const float before = viewBounds_.min[axis] - contentBounds_.min[axis];
  if (hidden <= 1e-6f * viewBounds_.size()[axis]) return before > 0 ? 1 : 0;
  return before / hidden;
}

glm::vec2 ScrollView::normalizedPosition() { return {normalizedPosition(0), normalizedPosition(1)}; }

void ScrollView::SetNormalizedPosition(float value, int axis) {
  toTop_ = false;
  wheelWay_[axis] = 0;
  if (!content) return;
  EnsureLaidOut();
  UpdateBounds();
  const float hidden = contentBounds_.size()[axis] - viewBounds_.size()[axis];
  const float move = viewBounds_.min[axis] - value * hidden - contentBounds_.min[axis];
  if (!(std::abs(move) > kSlack)) return;
  glm::vec2 position = content->anchoredPosition();
  position[axis] += move;
  content->SetAnchoredPosition(position);
  contentStart_[axis] += move;  // a drag in progress continues from here
  velocity_[axis] = 0;
  UpdateBounds();
}

void ScrollView::SetNormalizedPosition(glm::vec2 value) {
  for (int axis : {0, 1}) SetNormalizedPosition(value[axis], axis);
}

// ---- Movement

void ScrollView::StopMovement() {
  toTop_ = letGo_ = false;
  velocity_ = wheelWay_ = {0, 0};
}

void ScrollView::GlideToTop() {
  if (isActive() && !dragging_) toTop_ = true;
}

void ScrollView::OnInitializePotentialDrag(PointerEvent& event) {
  if (event.isPrimary()) StopMovement();
}

// Begins a drag. With the mouse, the distance before the drag threshold counts as well, because a flick lasts
// only a few frames.
void ScrollView::OnBeginDrag(PointerEvent& event) {
  if (!event.isPrimary() || !isActive()) return;
  UpdateBounds();
  const glm::vec2 start = event.isMouse() ? event.pressPosition : event.position;
  dragStart_ = view().ScreenToLocal(start).value_or(glm::vec2(0));
  contentStart_ = content->anchoredPosition();
  toTop_ = false;
  dragging_ = true;
  grip_ = event.isMouse() ? kMouseGrip : kFingerGrip;
  OnDrag(event);
}

void ScrollView::OnDrag(PointerEvent& event) {
  if (!dragging_ || !event.isPrimary() || !isActive()) return;
  const auto local = view().ScreenToLocal(event.position);
  if (!local) return;
  UpdateBounds();
  glm::vec2 position = contentStart_ + *local - dragStart_;
  const glm::vec2 offset = CalculateOffset(position - content->anchoredPosition());
  position += offset;
  for (int axis : {0, 1}) {
    if (movement == Movement::Elastic && offset[axis] != 0) {
      position[axis] -= Rubber(offset[axis], viewBounds_.size()[axis]);
    }
  }
  SetContentAnchoredPosition(position);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  if (!event.isPrimary()) return;
  letGo_ = dragging_ && event.isMouse() && event.delta != glm::vec2(0);
  dragging_ = false;
}

bool ScrollView::TakesArrow(glm::vec2 way) const {
  const auto moves = [&](int axis) { return way[axis] != 0 && scrolls[axis] && Needed(axis); };
  return content && wheelSensitivity != 0 && (moves(0) || moves(1));
}

void ScrollView::Turn(glm::vec2 wheel) {
  if (!isActive() || dragging_) return;
  EnsureLaidOut();
  UpdateBounds();
  glm::vec2 delta(wheel.x, -wheel.y);
  for (int axis : {0, 1}) {  // with a single scroll axis, the stronger axis of the wheel counts
    if (!scrolls[axis] || scrolls[1 - axis]) continue;
    if (std::abs(delta[1 - axis]) > std::abs(delta[axis])) delta[axis] = delta[1 - axis];
    delta[1 - axis] = 0;
  }
  toTop_ = false;
  wheelWay_ += delta * wheelSensitivity;
  wheelWay_ += CalculateOffset(wheelWay_);
}

void ScrollView::OnLateUpdate() {
  if (!content) return;
  EnsureLaidOut();
  UpdateBounds();
  const float seconds = Engine::Current().clock().unscaledDelta;
  const glm::vec2 offset = CalculateOffset({0, 0});
  const bool isPulled = dragging_ || std::exchange(letGo_, false);
  if (toTop_) velocity_ = -content->anchoredPosition();
  if (wheelWay_ != glm::vec2(0)) {
    Roll(seconds);
  } else if (isPulled || (offset == glm::vec2(0) && velocity_ == glm::vec2(0))) {
    toTop_ = false;
  } else {
    Glide(offset, seconds);
  }
  if (isPulled && inertia && seconds > 0) {
    const glm::vec2 speed = (content->anchoredPosition() - formerPosition_) / seconds;
    velocity_ = glm::mix(velocity_, speed, std::min(1.f, grip_ * seconds));
  }
  Report(offset);
  UpdateBarVisibility();
}

// Scrolls by the distance that wheel and keys have asked for, so that quick notches become one smooth
// movement.
void ScrollView::Roll(float seconds) {
  wheelWay_ += CalculateOffset(wheelWay_);
  glm::vec2 step(0);
  for (int axis : {0, 1}) step[axis] = SmoothDamp(0, wheelWay_[axis], velocity_[axis], kWheelTime, seconds);
  if (glm::distance(step, wheelWay_) < kLeastWay) {
    step = wheelWay_;
    velocity_ = {0, 0};
  }
  wheelWay_ -= step;
  SetContentAnchoredPosition(content->anchoredPosition() + step);
}

void ScrollView::Glide(glm::vec2 offset, float seconds) {
  const auto slowed = [](float speed, float by) {
    return std::abs(speed * by) < kLeastSpeed ? 0 : speed * by;
  };
  glm::vec2 position = content->anchoredPosition();
  bool stands = true;
  for (int axis : {0, 1}) {
    float& speed = velocity_[axis];
    if (toTop_) {
      speed = slowed(speed, std::pow(deceleration, seconds * topDeceleration));
      stands = stands && speed == 0;
      position[axis] = speed == 0 ? 0 : position[axis] + seconds * speed * topDeceleration;
    } else if (movement == Movement::Elastic && offset[axis] != 0) {
      position[axis] = SmoothDamp(position[axis], position[axis] + offset[axis], speed, elasticity, seconds);
      speed = slowed(speed, 1);
    } else if (inertia) {
      speed = slowed(speed, std::pow(deceleration, seconds));
      position[axis] += speed * seconds;
    } else {
      speed = 0;
    }
  }
  if (movement == Movement::Clamped) position += CalculateOffset(position - content->anchoredPosition());
  SetContentAnchoredPosition(position);
  if (stands) toTop_ = false;
}

void ScrollView::Report(glm::vec2 offset) {
  const glm::vec2 position = content->anchoredPosition();
  if (!Differ(viewBounds_, formerView_) && !Differ(contentBounds_, formerContent_) &&
      !Differ({position, position}, {formerPosition_, formerPosition_})) {
    return;
  }
  UpdateBars(offset);
  onValueChanged.Raise(normalizedPosition());
  Remember();
}

void ScrollView::Remember() {
  formerPosition_ = content ? content->anchoredPosition() : glm::vec2(0);
  formerContent_ = contentBounds_;
  formerView_ = viewBounds_;
}

// ---- Layout and hooks

void ScrollView::OnPostLayout() {
  UpdateBounds();
  UpdateBars({0, 0});
  Remember();
  laidOut_ = true;
}

void ScrollView::EnsureLaidOut() {
  if (!laidOut_) Layout::Update();
}

void ScrollView::OnResized() {
  if (isActive()) Layout::Mark(RectOf(object()));
}

void ScrollView::OnEnable() {
  for (int axis : {0, 1}) {
    if (!bars[axis].bar) continue;
    barListeners_[axis] = bars[axis].bar->onValueChanged.Add(
        *this, [this, axis](float value) { SetNormalizedPosition(value, axis); });
  }
  Layout::Listen(*this);
  Layout::Mark(RectOf(object()));
}

void ScrollView::OnDisable() {
  for (int axis : {0, 1}) {
    if (bars[axis].bar) bars[axis].bar->onValueChanged.Remove(barListeners_[axis]);
  }
  dragging_ = laidOut_ = false;
  StopMovement();
}

}  // namespace engine
