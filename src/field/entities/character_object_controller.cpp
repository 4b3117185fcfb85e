#include "field/entities/character_object_controller.h"

#include <fmt/format.h>

#include <algorithm>
#include <glm/geometric.hpp>
#include <random>

#include "engine/render/camera.h"
#include "field/camera/camera_controller.h"
#include "field/entities/character_figure.h"

namespace App::Field::Maps {

namespace {

constexpr float kGroundClearance = .05f;
constexpr float kReadableFrom = 110;  // distance of the camera from which on it keeps its size on the screen

}  // namespace

void CharacterObjectController::OnCreate() {
  RigidbodyController::OnCreate();
  m_Stand = engine::Object::Create("Stand", &object());
  engine::Object& circle = engine::Object::Create("PlayerCircle", &*m_Stand);
  circle.SetLocalPosition({0, kGroundClearance, 0});
  m_PlayerCircle = circle.Add<PlayerCircle>();
  m_PlayerCircle->SetPlayerCircleVisible(false);
  m_Overhead = engine::Object::Create("Overhead", &object());
  m_Overhead->SetLocalPosition({0, kFigureHeight + 1, 0});
}

void CharacterObjectController::Initialize(const std::string& uniqId, const std::string& name, int prefabId,
                                           const glm::vec3& position) {
  m_UniqId = uniqId;
  if (m_View) engine::Destroy(m_View->object());
  m_View = BuildCharacterFigure(engine::Object::Create(name, &*m_Stand), prefabId);
  object().SetPosition(position);
  SetPositionAndRotation(position, object().rotation());
  RestartIdleTimer();
}

void CharacterObjectController::SetDisplayMode(DisplayMode displayMode) {
  m_DisplayMode = displayMode;
  m_Stand->SetActive(displayMode != DisplayMode::Off);
}

void CharacterObjectController::SetViewRotation(const glm::quat& rotation) {
  if (m_View) m_View->object().SetRotation(rotation);
}

void CharacterObjectController::SetViewAppeal(int index) {
  if (m_View) m_View->SetTrigger(fmt::format("ViewAppeal_{}", index));
  RestartIdleTimer();
}

void CharacterObjectController::TakeCamera() {
  CameraController::instance()->LookAt(object(), GetViewTransform(), &*m_Overhead, true);
}

void CharacterObjectController::SetFloatForSpeed(float ratio) {
  if (m_View) m_View->SetFloat("Speed", ratio);
  RestartIdleTimer();
}

void CharacterObjectController::RestartIdleTimer() {
  static std::minstd_rand random;
  m_IdleTime = std::uniform_real_distribution(8.f, 16.f)(random);
}

void CharacterObjectController::UpdateView() {
  if (!m_View) return;
  m_IdleTime -= engine::Engine::Current().clock().delta;
  if (m_IdleTime <= 0) {
    m_View->SetTrigger("FieldAppeal_1");
    RestartIdleTimer();
  }
  if (const auto* camera = engine::Camera::Main()) {
    const float distance = glm::distance(camera->object().position(), m_Stand->position());
    m_View->object().SetLocalScale(glm::vec3(std::max(1.f, distance / kReadableFrom)));
  }
}

}  // namespace App::Field::Maps
