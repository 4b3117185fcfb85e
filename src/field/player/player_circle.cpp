#include "field/player/player_circle.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

#include "engine/render/camera.h"
#include "ui/widgets/line_renderer_color_changer.h"

namespace field {

namespace {

constexpr float kSteps = 30;                   // per second
constexpr float kShrink = -15, kFaster = .2f;  // units per step; growth of the speed in each step
constexpr glm::vec4 kColour{.188f, .627f, .941f, 1};
// The circle is invisible up to the radius kDot, and fully visible from kClear. Both are shares of half the
// picture's height.
constexpr float kDot = .03f, kClear = .06f;
// The width of the coloured rim in world units, and its least width as a share of half the picture's height:
// a thinner line would have gaps.
constexpr float kRim = 1.2f, kThinnestRim = .006f;

// Returns half the picture's height where the circle is, in world units.
float HalfHeight(const engine::Camera& camera, const engine::Object& circle) {
  return glm::distance(camera.object().position(), circle.position()) *
         std::tan(glm::radians(camera.fieldOfView) / 2);
}

}  // namespace

PlayerCircle::PlayerCircle() : GroundRing(kColour, true) {}

void PlayerCircle::OnCreate() {
  constexpr int kCorners = 72;
  constexpr float kSecondsForAColour = .8f;
  colouredRim_ = engine::Object::Create("ColouredRim", &object());
  auto& rim = colouredRim_->Add<engine::LineView>();
  rim.closed = true;
  for (int corner = 0; corner < kCorners; ++corner) {
    const float angle = corner * glm::two_pi<float>() / kCorners;
    rim.points.emplace_back(std::sin(angle), 0, std::cos(angle));
  }
  auto& colours = colouredRim_->Add<ui::LineRendererColorChanger>();
  colours.m_Interval = kSecondsForAColour;
  colours.m_Colors = {{.2f, .75f, 1, 1}, {.45f, .9f, .5f, 1}, {1, .85f, .35f, 1}, {1, .5f, .6f, 1}};
  colouredRim_->SetActive(false);
}

void PlayerCircle::OnDisable() {
  GroundRing::OnDisable();
  if (colouredRim_) colouredRim_->SetActive(false);
}

void PlayerCircle::SetPlayerCircleRadius(float value, bool animated) {
  if (value == endRadius_) return;
  endRadius_ = value;
  mode_ = animated ? Mode::Shrink : Mode::Grow;
  speed_ = animated ? kShrink : 0;
  if (!animated) radius_ = value;
}

void PlayerCircle::SetPlayerRangePaintCircle(float circleRadius) {
  if (!enabled()) return;
  rangePaintRadius_ = circleRadius;
  mode_ = Mode::Widen;
  speed_ = 1;
}

void PlayerCircle::EndPlayerRangePaintCircle() {
  if (mode_ == Mode::Widen) mode_ = Mode::WidenOnce;
  if (mode_ != Mode::Wide) return;
  mode_ = Mode::Return;
  speed_ = kShrink;
}

void PlayerCircle::OnLateUpdate() {
  for (due_ += kSteps * engine::Engine::Current().clock().delta; due_ >= 1; --due_) Advance();
  object().SetLocalScale(glm::vec3(radius_));
  Fade();
}

void PlayerCircle::Fade() {
  const engine::Camera* camera = engine::Camera::Main();
  if (camera == nullptr) return;
  const float half = HalfHeight(*camera, object());
  const float size = glm::length(glm::vec3(object().localToWorld()[0])) / half;
  const float shown = std::clamp((size - kDot) / (kClear - kDot), 0.f, 1.f);
  values.Set(engine::ValueId("_Color"), glm::vec4(glm::vec3(kColour), shown));
  auto& rim = *colouredRim_->Get<engine::LineView>();
  rim.startWidth = rim.endWidth = std::max(kRim, kThinnestRim * half);
  colouredRim_->SetActive(autoPaint_ && shown == 1);
}

void PlayerCircle::Advance() {
  if (mode_ == Mode::Still || mode_ == Mode::Wide) return;
  radius_ += speed_;
  const auto reach = [this](float radius, Mode next, float speed) {
    radius_ = radius;
    mode_ = next;
    speed_ = speed;
  };
  switch (mode_) {
    case Mode::Shrink:
      if (radius_ <= 1) reach(1, Mode::Grow, 1);
      return;
    case Mode::Return:
      if (radius_ <= endRadius_) reach(endRadius_, Mode::Still, 0);
      return;
    case Mode::Grow:
      if (radius_ >= endRadius_) return reach(endRadius_, Mode::Still, 0);
      break;
    case Mode::Widen:
      if (radius_ >= rangePaintRadius_) return reach(rangePaintRadius_, Mode::Wide, 0);
      break;
    case Mode::WidenOnce:
      if (radius_ >= rangePaintRadius_) return reach(rangePaintRadius_, Mode::Return, kShrink);
      break;
    default:
      break;
  }
  speed_ += kFaster;
}

}  // namespace field
