#include "field/entities/things/spot_object_manager.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/render/camera.h"
#include "engine/scene/now.h"
#include "field/entities/things/ground_ring.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/entities/works/spot_text.h"
#include "field/look/spot_looks.h"
#include "framework/clock/time_manager.h"
#include "masterdata/tables/spots.h"

namespace field {

namespace {

constexpr float kSize = 1.2f;  // makes spots stand out from the props around them
constexpr float kCircleReach = 250;
constexpr std::ptrdiff_t kMostCircles = 3;
constexpr int kSignpost = 302000102;                          // model for a spot without its own
constexpr glm::vec4 kCircleColour{.137f, .522f, .357f, .5f};  // same green as a spot's plinth

// The circle around a spot. It fades in, because it often appears in the middle of the view.
class SpotCircle : public GroundRing {
 public:
  SpotCircle() : GroundRing(kCircleColour, false) {}
  void OnEnable() override {
    GroundRing::OnEnable();
    appeared_ = engine::GameTime();
  }

 private:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override {
    constexpr double kFadeTime = .5;  // seconds
    const auto shown = static_cast<float>(std::min((engine::GameTime() - appeared_) / kFadeTime, 1.));
    values.Set(engine::ValueId("_Color"), kCircleColour * glm::vec4(1, 1, 1, shown));
    GroundRing::AddItems(camera, items);
  }

  double appeared_ = 0;
};

ThingState StateOf(const SpotWork& work) {
  using enum ThingState;
  if (work.spotCheckinState != SpotCheckinState::Enable) return Done;
  return work.IsCheckinActive() ? Lively : work.IsCheckinActiveNoDistanceCheck() ? Plain : Pale;
}

// Returns the point on the ground in the middle of the view.
glm::vec3 LookedAt(const engine::Object& eye) {
  constexpr float kLevel = .2f;  // least slope of the view, which may be level or look up
  const glm::vec3 way = eye.forward();
  return eye.position() + way * (eye.position().y / std::max(kLevel, -way.y));
}

}  // namespace

void SpotObjectController::OnCreate() {
  ThingObjectController::OnCreate();
  engine::Object& circle = engine::Object::Create("Circle", &object());
  circle.Add<SpotCircle>();  // shows how near the player must go
  circle.SetActive(false);
  circleEffectBase_ = circle;
}

void SpotObjectController::Initialize(const SpotWork& work, const glm::vec3& position) {
  const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(
      framework::TimeManager::UnixTimeToDate(work.lastUpdatedTime / 1000)));
  const int modelId =
      InSeason(work.spotFixture ? work.spotFixture->checkedInFixtureId : kSignpost, today.month());
  ThingObjectController::Initialize(work.uniqId,
                                    {.modelId = modelId,
                                     .scale = kSize,
                                     .manners = {.givesWay = true},
                                     .name = work.displayName,
                                     .isNameOptional = true},
                                    position);
  circleEffectBase_->SetLocalScale(glm::vec3(work.DispCircleRadius() / kSize));
  isOpen_.reset();
}

void SpotObjectController::UpdateObject(const SpotWork& work, bool isRally) {
  SetMayCover(isRally);
  const bool isOpen = work.isAvailable(), isDone = work.spotCheckinState != SpotCheckinState::Enable;
  SetLabel(isOpen ? work.displayName : work.displayName + "\n" + HoursText(work), work.logoId);
  // Stars rise from an open spot if the player is within reach or has checked in today.
  SetState(StateOf(work), isOpen && (work.isInsideDistance || isDone));
  wantsCircle_ = !isRally && isOpen && work.DispCircleRadius() > 0 && displayMode() != DisplayMode::Off;
  if (!wantsCircle_) ShowCircle(false);
  if (work.IsObjectVisible() || (isRally && work.isVisible)) {
    Activate();
  } else {
    Deactivate();
  }
  if (isOpen_ == false && isOpen && view().isVisible()) Appear();
  isOpen_ = isOpen;
}

void SpotObjectController::CheckIn() {
  view().Hop();
  map_.effects->CreateEffectOneShot("SpotCheckin", {.position = view().place()});
}

void SpotObjectManager::Activate(SpotWork& work, const glm::vec3& position, bool withEffect) {
  SpotObjectController& spot = CreateIfNotExist(work.uniqId).block;
  spot.Initialize(work, position);
  spot.onPointerClick = [this](const std::string& uniqId) { OnPointerClick(uniqId); };
  Join(spot);
  work.onUpdateState.Remove(std::exchange(spot.listener, 0));
  spot.listener =
      work.onUpdateState.Add(*this, [this](const SpotWork& changed, SpotState) { Update(changed); });
  if (withEffect) spot.Appear();
  Update(work);
}

void SpotObjectManager::FollowRegistry() {
  auto* spots = map_.spots.get();
  if (spots == nullptr) return;
  spots->onActivation.Add(*this, [this](SpotWork& work, bool withEffect) {
    Activate(work, PlaceOf(map_, work.location), withEffect);
  });
  spots->onDeactivation.Add(*this, [this](const std::string& uniqId) { Release(uniqId); });
}

SpotWork* SpotObjectManager::WorkOf(const std::string& uniqId) const {
  return map_.spots ? map_.spots->GetSpotWork(uniqId) : nullptr;
}

void SpotObjectManager::Update(const SpotWork& work) {
  if (auto* spot = Get(work.uniqId)) spot->UpdateObject(work, mode_ == Mode::StampRallyMap);
}

// Shows circles only around the few spots nearest to the middle of the view. All circles of a town would
// cover the map.
void SpotObjectManager::OnLateUpdate() {
  constexpr int kFramesApart = 8;  // frames between two checks, too few to notice
  const engine::Camera* camera = engine::Camera::Main();
  if (camera == nullptr || engine::Engine::Current().clock().frame % kFramesApart != 0) return;
  withCircle_.clear();
  const glm::vec3 middle = LookedAt(camera->object());
  ForEachActive([&](SpotObjectController& spot) {
    if (spot.wantsCircle()) withCircle_.emplace_back(glm::distance(middle, spot.position()), &spot);
  });
  const auto last = withCircle_.begin() + std::min(kMostCircles, std::ssize(withCircle_));
  std::ranges::partial_sort(withCircle_, last);
  for (auto at = withCircle_.begin(); at != withCircle_.end(); ++at)
    at->second->ShowCircle(at < last && at->first < kCircleReach);
}

void SpotObjectManager::UpdateVisible() {
  ForEachActive([this](SpotObjectController& spot) {
    if (const SpotWork* work = WorkOf(spot.uniqId())) Update(*work);
  });
}

bool SpotObjectManager::Release(const std::string& uniqId) {
  if (auto* spot = Get(uniqId)) {
    if (SpotWork* work = WorkOf(uniqId)) work->onUpdateState.Remove(spot->listener);
    spot->listener = 0;
  }
  return BlockManager::Release(uniqId);
}

void SpotObjectManager::SetDisplayMode(DisplayMode displayMode) {
  realDisplayMode_ = displayMode;
  if (mode_ == Mode::Remote || mode_ == Mode::MenuClose) displayMode = DisplayMode::Off;
  if (mode_ == Mode::StampRallyMap && displayMode == DisplayMode::Off) displayMode = DisplayMode::Display2D;
  if (displayMode == this->displayMode()) return;
  ThingManager::SetDisplayMode(displayMode);
  UpdateVisible();
}

void SpotObjectManager::SetMode(Mode mode) {
  if (std::exchange(mode_, mode) == mode) return;
  Seek("");
  SetDisplayMode(realDisplayMode_);
  UpdateVisible();
}

}  // namespace field
