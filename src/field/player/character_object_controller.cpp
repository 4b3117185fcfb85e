#include "field/player/character_object_controller.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <random>

#include "engine/render/camera.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "field/camera/place_of_map.h"
#include "field/entities/things/thing_icons.h"
#include "field/labels/taken_places.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/player/character_figure.h"
#include "field/world/look_points.h"
#include "field/world/map.h"

namespace field {

namespace {

constexpr float kGroundClearance = .05f;
constexpr float kReadableFrom = 110;  // beyond this camera distance, the figure keeps its size on the screen
constexpr float kLookRadius = 100;
constexpr float kWalk = 2, kRun = 3;  // metres per second; in between, walking turns into running
constexpr float kRide = 7;            // metres per second; the legs never move faster
constexpr float kShortestStep = .8f, kMostSteps = 3;  // metres per step; steps per second
constexpr float kStarting = 6, kSettling = 1.6f;      // change per second between standing and walking
constexpr float kPaceResponsiveness = 1.5f;           // share of a change of speed that shows within a second

float Between(float least, float most) {
  static std::minstd_rand random;
  return std::uniform_real_distribution(least, most)(random);
}

}  // namespace

void CharacterObjectController::OnCreate() {
  RigidbodyController::OnCreate();
  stand_ = engine::Object::Create("Stand", &object());
  engine::Object& circle = engine::Object::Create("PlayerCircle", &*stand_);
  circle.SetLocalPosition({0, kGroundClearance, 0});
  playerCircle_ = circle.Add<PlayerCircle>();
  playerCircle_->SetPlayerCircleVisible(false);
  overhead_ = engine::Object::Create("Overhead", &object());
  overhead_->SetLocalPosition({0, kFigureHeight + 1, 0});
}

void CharacterObjectController::Initialize(const std::string& uniqId, int prefabId,
                                           const glm::vec3& position) {
  uniqId_ = uniqId;
  Dress(prefabId);
  object().SetPosition(position);
  SetPositionAndRotation(position, object().rotation());
  RestartIdleTimer();
}

void CharacterObjectController::Dress(int prefabId) {
  if (view_ && prefabId_ == prefabId) return;
  if (view_) engine::Destroy(view_->object());
  prefabId_ = prefabId;
  view_ = BuildCharacterFigure(engine::Object::Create("Figure", &*stand_), prefabId);
  engine::Object& figure = view_->object();
  headLook_.emplace(figure, *figure.Find("Body/neck"), *figure.Find("Body/neck/head"));
  boat_ = AddBoat(figure);
  SetDisplayMode(displayMode_);
}

void CharacterObjectController::SetDisplayMode(DisplayMode displayMode) {
  displayMode_ = displayMode;
  stand_->SetActive(displayMode != DisplayMode::Off);
  if (view_) view_->object().SetActive(displayMode == DisplayMode::Display3D);
  if (map_.icons) map_.icons->Remove(object());
}

glm::vec3 CharacterObjectController::GetMiddle() const {
  if (!view_ || displayMode_ != DisplayMode::Display3D) return position();
  return view_->object().TransformPoint({0, kFigureHeight / 2, 0});
}

void CharacterObjectController::SetViewAppeal(int index) {
  if (view_) view_->SetTrigger(fmt::format("ViewAppeal_{}", index));
  RestartIdleTimer();
}

void CharacterObjectController::TakeCamera() {
  map_.rig->target().LookAt(object(), GetViewTransform(), &*overhead_);
}

void CharacterObjectController::OnPointerClick(engine::PointerEvent&) {
  if (map_.rig->gestures().MayClick()) TakeCamera();
}

void CharacterObjectController::SetBriskness(float ratio) {
  speedRatio_ = ratio;
  RestartIdleTimer();
}

void CharacterObjectController::OnDisable() {
  RigidbodyController::OnDisable();
  if (map_.icons) map_.icons->Remove(object());
}

void CharacterObjectController::RestartIdleTimer() { idleTime_ = Between(8, 16); }

// Moves the legs with the distance covered, so that the feet don't slide over the ground. A faster character
// takes longer steps, and more of them. Each position fix is a separate move, which ends with a stop. The
// figure changes slowly from walking to standing, so that it doesn't halt briefly at every fix.
void CharacterObjectController::UpdateMotion(float seconds) {
  const float pace = std::min(speedKPH() / 3.6f / view_->object().localScale().y, kRide);
  const float walks = std::exchange(speedRatio_, 0.f) > 0 && !boat_->activeSelf();
  briskness_ = std::clamp(walks, briskness_ - kSettling * seconds, briskness_ + kStarting * seconds);
  pace_ = engine::Lerp(pace_, pace, kPaceResponsiveness * seconds);
  const float step = std::max(std::sqrt(pace_), kShortestStep);
  round_ = std::fmod(round_ + std::min(pace / step, kMostSteps) * seconds / 2, 1.f);
  view_->SetFloat("Speed", briskness_);
  view_->SetFloat("Run", std::clamp((pace_ - kWalk) / (kRun - kWalk), 0.f, 1.f));
  view_->SetFloat("Round", round_);
  view_->SetFloat("Step", step);
}

void CharacterObjectController::UpdateHeadLook(float seconds) {
  const auto* looks = map_.lookPoints.get();
  if (!headLookMode || looks == nullptr || view_->stateId() != engine::Animator::StateId(kFigureMoves)) {
    headLook_->Reset();
    return;
  }
  // If nothing is near, the character looks ahead again.
  const glm::vec3 ahead = object().TransformPoint({0, kFigureHeight, kLookRadius});
  headLook_->Update(looks->GetLookPoint(position(), kLookRadius).value_or(ahead), seconds);
}

// Reserves the place of the figure on the screen, so that no names cover it.
void CharacterObjectController::KeepClearOfNames() {
  if (!map_.takenPlaces) return;
  std::vector<LabelBox> place;
  const auto* camera = engine::Camera::Main();
  if (camera != nullptr && displayMode_ == DisplayMode::Display3D) {
    const float height = kFigureHeight * view_->object().localScale().y;
    const glm::vec2 foot(camera->WorldToScreen(stand_->position()));
    const glm::vec2 head(camera->WorldToScreen(stand_->position() + camera->object().up() * height));
    place.push_back({(foot + head) / 2.f, glm::vec2(.5f, 1) * glm::distance(foot, head)});
  }
  map_.takenPlaces->Set(TakenPlaces::Figure, std::move(place));
}

void CharacterObjectController::UpdateView() {
  const glm::mat4 map = PlaceOfMap(map_);
  stand_->SetPosition(map * glm::vec4(position(), 1));
  stand_->SetLocalScale(glm::vec3(map[0][0]));
  if (!view_) return;
  KeepClearOfNames();
  if (displayMode_ == DisplayMode::Display2D) {
    // The character's icon takes taps only from afar. Closer in, the player wants to tap the blocks below it.
    const bool isAfar =
        map_.levels && map_.levels->visualLevel() > ZoomLevelObserver::VisualLevel::BlocksObject2d;
    if (map_.icons)
      map_.icons->Set(object(),
                      {.position = position(), .modelId = prefabId_, .takesTaps = isAfar, .moves = true});
    return;
  }
  // Walks are real and rivers are made up, so that a way may lead through one. The stage on which a player is
  // created isn't on the map.
  const bool isOnMap = map_.drawnMap && !map_.mainCamera->IsMode(MainCamera::PlayerCreation);
  boat_->SetActive(isOnMap && map_.drawnMap->IsWater(stand_->position()));
  const float seconds = engine::Engine::Current().clock().delta;
  UpdateMotion(seconds);
  UpdateHeadLook(seconds);
  idleTime_ -= seconds;
  if (idleTime_ <= 0) {
    view_->SetTrigger("FieldAppeal_1");
    RestartIdleTimer();
  }
  blinkTime_ -= seconds;
  if (blinkTime_ <= 0) {
    view_->object().Find("Body/neck/head/Eyes")->Get<engine::Animator>()->SetTrigger("Close");
    blinkTime_ = Between(1, 4);
  }
  if (const auto* camera = engine::Camera::Main()) {
    const float distance = glm::distance(camera->object().position(), stand_->position());
    view_->object().SetLocalScale(glm::vec3(std::max(1.f, distance / kReadableFrom)));
  }
}

}  // namespace field
