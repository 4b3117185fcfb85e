#include "field/entities/character_object_controller.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <random>

#include "engine/render/camera.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "field/camera/place_of_map.h"
#include "field/entities/character_figure.h"
#include "field/entities/things/thing_icons.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/look_points.h"
#include "field/world/map.h"

namespace field {

namespace {

constexpr float kGroundClearance = .05f;
constexpr float kReadableFrom = 110;  // distance of the camera from which on it keeps its size on the screen
constexpr float kLookRadius = 100;
constexpr float kWalk = 2, kRun = 3;  // metres a second, from which on it is a run and nothing else
constexpr float kRide = 7;            // faster legs would whirl
constexpr float kShortestStep = .8f, kMostSteps = 3;  // metres; a second
constexpr float kStarting = 6, kSettling = 1.6f;  // how much of its briskness it gains and loses in a second
constexpr float kPaceResponsiveness = 1.5f;       // share of a change that is seen within a second

float Between(float least, float most) {
  static std::minstd_rand random;
  return std::uniform_real_distribution(least, most)(random);
}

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

void CharacterObjectController::Initialize(const std::string& uniqId, int prefabId,
                                           const glm::vec3& position) {
  m_UniqId = uniqId;
  Dress(prefabId);
  object().SetPosition(position);
  SetPositionAndRotation(position, object().rotation());
  RestartIdleTimer();
}

void CharacterObjectController::Dress(int prefabId) {
  if (m_View && m_PrefabId == prefabId) return;
  if (m_View) engine::Destroy(m_View->object());
  m_PrefabId = prefabId;
  m_View = BuildCharacterFigure(engine::Object::Create("Figure", &*m_Stand), prefabId);
  engine::Object& figure = m_View->object();
  m_HeadLook.emplace(figure, *figure.Find("Body/neck"), *figure.Find("Body/neck/head"));
  SetDisplayMode(m_DisplayMode);
}

void CharacterObjectController::SetDisplayMode(DisplayMode displayMode) {
  m_DisplayMode = displayMode;
  m_Stand->SetActive(displayMode != DisplayMode::Off);
  if (m_View) m_View->object().SetActive(displayMode == DisplayMode::Display3D);
  if (m_Map.icons) m_Map.icons->Remove(object());
}

glm::vec3 CharacterObjectController::GetMiddle() const {
  if (!m_View || m_DisplayMode != DisplayMode::Display3D) return position();
  return m_View->object().TransformPoint({0, kFigureHeight / 2, 0});
}

void CharacterObjectController::SetViewAppeal(int index) {
  if (m_View) m_View->SetTrigger(fmt::format("ViewAppeal_{}", index));
  RestartIdleTimer();
}

void CharacterObjectController::TakeCamera() {
  m_Map.rig->target().LookAt(object(), GetViewTransform(), &*m_Overhead);
}

void CharacterObjectController::OnPointerClick(engine::PointerEvent&) {
  if (m_Map.rig->gestures().IsClickEnable()) TakeCamera();
}

void CharacterObjectController::SetFloatForSpeed(float ratio) {
  m_SpeedRatio = ratio;
  RestartIdleTimer();
}

void CharacterObjectController::OnDisable() {
  RigidbodyController::OnDisable();
  if (m_Map.icons) m_Map.icons->Remove(object());
}

void CharacterObjectController::RestartIdleTimer() { m_IdleTime = Between(8, 16); }

// Its soles stay where they tread: the legs go on with the way. Who is faster takes longer steps, and more of
// them. Each fix of the position is a move of its own, which starts and stops softly: whoever walks on would
// halt for a moment every time.
void CharacterObjectController::UpdateMotion(float seconds) {
  const float pace = std::min(speedKPH() / 3.6f / m_View->object().localScale().y, kRide);
  const float walks = std::exchange(m_SpeedRatio, 0.f) > 0;
  m_Briskness = std::clamp(walks, m_Briskness - kSettling * seconds, m_Briskness + kStarting * seconds);
  m_Pace = engine::Lerp(m_Pace, pace, kPaceResponsiveness * seconds);
  const float step = std::max(std::sqrt(m_Pace), kShortestStep);
  m_Round = std::fmod(m_Round + std::min(pace / step, kMostSteps) * seconds / 2, 1.f);
  m_View->SetFloat("Speed", m_Briskness);
  m_View->SetFloat("Run", std::clamp((m_Pace - kWalk) / (kRun - kWalk), 0.f, 1.f));
  m_View->SetFloat("Round", m_Round);
  m_View->SetFloat("Step", step);
}

void CharacterObjectController::UpdateHeadLook(float seconds) {
  const auto* looks = m_Map.lookPoints.get();
  if (!headLookMode || looks == nullptr || m_View->stateId() != engine::Animator::StateId(kFigureMoves)) {
    m_HeadLook->Reset();
    return;
  }
  // Where nothing is near, the eyes go back to the way.
  const glm::vec3 ahead = object().TransformPoint({0, kFigureHeight, kLookRadius});
  m_HeadLook->Update(looks->GetLookPoint(position(), kLookRadius).value_or(ahead), seconds);
}

void CharacterObjectController::UpdateView() {
  const glm::mat4 map = PlaceOfMap(m_Map);
  m_Stand->SetPosition(map * glm::vec4(position(), 1));
  m_Stand->SetLocalScale(glm::vec3(map[0][0]));
  if (!m_View) return;
  if (m_DisplayMode == DisplayMode::Display2D) {
    // Nearer, it stands on blocks, which are tapped.
    const bool isAfar =
        m_Map.levels && m_Map.levels->visualLevel() > ZoomLevelObserver::VisualLevel::BlocksObject2d;
    if (m_Map.icons)
      m_Map.icons->Set(object(),
                       {.position = position(), .modelId = m_PrefabId, .takesTaps = isAfar, .moves = true});
    return;
  }
  const float seconds = engine::Engine::Current().clock().delta;
  UpdateMotion(seconds);
  UpdateHeadLook(seconds);
  m_IdleTime -= seconds;
  if (m_IdleTime <= 0) {
    m_View->SetTrigger("FieldAppeal_1");
    RestartIdleTimer();
  }
  m_BlinkTime -= seconds;
  if (m_BlinkTime <= 0) {
    m_View->object().Find("Body/neck/head/Eyes")->Get<engine::Animator>()->SetTrigger("Close");
    m_BlinkTime = Between(1, 4);
  }
  if (const auto* camera = engine::Camera::Main()) {
    const float distance = glm::distance(camera->object().position(), m_Stand->position());
    m_View->object().SetLocalScale(glm::vec3(std::max(1.f, distance / kReadableFrom)));
  }
}

}  // namespace field
