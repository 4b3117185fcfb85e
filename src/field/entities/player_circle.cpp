#include "field/entities/player_circle.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

#include "engine/render/camera.h"
#include "ui/widgets/line_renderer_color_changer.h"

namespace field {

namespace {

constexpr float kShrink = -15, kFaster = .2f;  // units in a frame, and more of them with each frame
constexpr glm::vec4 kColour{.188f, .627f, .941f, 1};
constexpr float kDot = .03f, kClear = .06f;  // radius, as a part of half the picture's height

// The radius as a part of half the height of what a camera shows.
float SizeInPicture(const engine::Camera& camera, const engine::Object& circle) {
  const float distance = glm::distance(camera.object().position(), circle.position());
  const float radius = glm::length(glm::vec3(circle.localToWorld()[0]));
  return radius / (distance * std::tan(glm::radians(camera.fieldOfView) / 2));
}

}  // namespace

PlayerCircle::PlayerCircle() : GroundRing(kColour, true) {}

void PlayerCircle::OnCreate() {
  constexpr int kCorners = 72;
  constexpr float kWidth = 1.2f, kSecondsForAColour = .8f;
  m_ColouredRim = engine::Object::Create("ColouredRim", &object());
  auto& rim = m_ColouredRim->Add<engine::LineView>();
  rim.closed = true;
  rim.startWidth = rim.endWidth = kWidth;
  for (int corner = 0; corner < kCorners; ++corner) {
    const float angle = corner * glm::two_pi<float>() / kCorners;
    rim.points.emplace_back(std::sin(angle), 0, std::cos(angle));
  }
  auto& colours = m_ColouredRim->Add<ui::LineRendererColorChanger>();
  colours.m_Interval = kSecondsForAColour;
  colours.m_Colors = {{.2f, .75f, 1, 1}, {.45f, .9f, .5f, 1}, {1, .85f, .35f, 1}, {1, .5f, .6f, 1}};
  m_ColouredRim->SetActive(false);
}

void PlayerCircle::OnDisable() {
  GroundRing::OnDisable();
  if (m_ColouredRim) m_ColouredRim->SetActive(false);
}

void PlayerCircle::SetPlayerCircleRadius(float value, bool animated) {
  if (value == m_EndRadius) return;
  m_EndRadius = value;
  m_Mode = animated ? Mode::InitialReduction : Mode::LateExpansion;
  m_Speed = animated ? kShrink : 0;
  if (!animated) m_Radius = value;
}

void PlayerCircle::SetPlayerRangePaintCircle(float circleRadius) {
  if (!enabled()) return;
  m_RangePaintRadius = circleRadius;
  m_Mode = Mode::InitialRangePaint;
  m_Speed = 1;
}

void PlayerCircle::EndPlayerRangePaintCircle() {
  if (m_Mode == Mode::InitialRangePaint) m_Mode = Mode::Initial2RangePaint;
  if (m_Mode != Mode::WaitRangePaint) return;
  m_Mode = Mode::LateRangePaint;
  m_Speed = kShrink;
}

void PlayerCircle::OnLateUpdate() {
  Advance();
  object().SetLocalScale(glm::vec3(m_Radius));
  Fade();
}

void PlayerCircle::Fade() {
  const engine::Camera* camera = engine::Camera::Main();
  if (camera == nullptr) return;
  const float shown = std::clamp((SizeInPicture(*camera, object()) - kDot) / (kClear - kDot), 0.f, 1.f);
  values.Set(engine::ValueId("_Color"), glm::vec4(glm::vec3(kColour), shown));
  m_ColouredRim->SetActive(m_AutoPaint && shown == 1);
}

void PlayerCircle::Advance() {
  if (m_Mode == Mode::Fix || m_Mode == Mode::WaitRangePaint) return;
  m_Radius += m_Speed;
  const auto reach = [this](float radius, Mode next, float speed) {
    m_Radius = radius;
    m_Mode = next;
    m_Speed = speed;
  };
  switch (m_Mode) {
    case Mode::InitialReduction:
      if (m_Radius <= 1) reach(1, Mode::LateExpansion, 1);
      return;
    case Mode::LateRangePaint:
      if (m_Radius <= m_EndRadius) reach(m_EndRadius, Mode::Fix, 0);
      return;
    case Mode::LateExpansion:
      if (m_Radius >= m_EndRadius) return reach(m_EndRadius, Mode::Fix, 0);
      break;
    case Mode::InitialRangePaint:
      if (m_Radius >= m_RangePaintRadius) return reach(m_RangePaintRadius, Mode::WaitRangePaint, 0);
      break;
    case Mode::Initial2RangePaint:
      if (m_Radius >= m_RangePaintRadius) return reach(m_RangePaintRadius, Mode::LateRangePaint, kShrink);
      break;
    default:
      break;
  }
  m_Speed += kFaster;
}

}  // namespace field
