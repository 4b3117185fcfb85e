#include "screens/home/home_camera.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <limits>

#include "engine/render/camera.h"
#include "engine/scene/maths.h"
#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "field/blocks/city_block.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/camera/camera_controller.h"
#include "field/camera/cross_fade_camera.h"
#include "field/camera/place_of_map.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_taps.h"
#include "field/player/character_object_manager.h"
#include "field/regions/walk_picture.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/connection/connection_manager.h"
#include "framework/filters/ukf.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "screens/home/walk_on_map.h"
#include "state/game/game.h"
#include "tiles/convert.h"

namespace screens {

using namespace field;
using framework::GPSManager;
using framework::WhileAlive;

void HomeCamera::SetUp() {
  CameraController& camera = *map_.rig;
  camera.gestures().onDragUpdate.Add(*this, [this](bool topViewMode, bool isDrag, bool) {
    const FieldMode mode = screen_->fieldMode();
    const bool isMap = mode == FieldMode::Normal || mode == FieldMode::Remote;
    aids().SetMapTarget(game_.save.settings.mapTargetMode && isMap && topViewMode && isDrag);
  });
  camera.turning().AddListenerOfRotation(*this,
                                         [this](const glm::vec2& angle) { aids().SetCompassAngle(angle.y); });
  constexpr double kTurns = .1, kTrembles = 1;  // standard deviations in degrees: of the turns, of the noise
  compass_ = std::make_shared<framework::UKF>(kTurns, kTrembles);
  compassListener_ = GPSManager::AddListenerOfUpdateCompassInformation(WhileAlive(
      *this,
      [this](auto&, const glm::quat& rotation) { heading_ = engine::ToEuler(glm::inverse(rotation)).y; }));
  attitudeListener_ =
      GPSManager::AddListenerOfUpdateGyroInformation(WhileAlive(*this, [this](auto&, const glm::quat& held) {
        tilt_ = std::remainder(engine::ToEuler(held).x, 360.f);
      }));
}

void HomeCamera::OnDestroy() {
  GPSManager::RemoveListenerOfUpdateCompassInformation(compassListener_);
  GPSManager::RemoveListenerOfUpdateGyroInformation(attitudeListener_);
}

void HomeCamera::Update() {
  CameraController& camera = *map_.rig;
  CameraTarget& target = camera.target();
  bool& isFree = screen_->visit.isFreeCamera;
  if (target.isLookAtMode() && !target.lookAtTransform()->activeInHierarchy()) target.LookAt();
  if (!screen_->isBusy()) {
    FollowKeys();
    isFree = !target.isLookAtMode();
    aids().SetZoomLevel(!camera.zoom().isZoomLevelMax(), !camera.zoom().isZoomLevelMin(),
                        camera.zoom().dispZoomLevelIndex());
    if (object().Get<WalkOnMap>()->isShowing()) aids().HideZoomLevel();  // the map moves by itself
  }
  aids().SetFreeCamera(isFree, screen_->fieldMode() != FieldMode::Remote);
  // Takes the short way past north: from 359 degrees to 1, the map turns by 2.
  const double calm = compass_->param.x(0, 0), way = std::remainder(heading_ - calm, 360);
  const auto heading = static_cast<float>(compass_->Update(calm + way));
  camera.turning().SetViewRotation(engine::FromEuler({0, heading, 0}));
  if (tilt_ && camera.turning().compassTurns())
    camera.turning().SetPivotAngle({*tilt_, camera.turning().GetPivotAngle().y});
}

// Returns to the player when a walk by keys or clicks begins, because the player wants to see the way.
void HomeCamera::FollowKeys() {
  if (isTravelling()) return;  // whoever sets off on the way is found when the map has arrived
  const auto* character = PlayerFigure(map_);
  const bool isLed =
      character != nullptr && character->speedKPH() > 0 && engine::Services::Current().location->isSteered();
  const bool setsOff = !std::exchange(isLed_, isLed) && isLed;
  if (setsOff && screen_->fieldMode() == FieldMode::Normal && !map_.rig->target().isLookAtMode())
    ReturnToPlayer(std::exchange(screen_->visit.distanceBeforeWalk, {}));
}

// ---- Places

void HomeCamera::TakeToPlayer() {
  if (auto* character = PlayerFigure(map_)) character->TakeCamera();
}

void HomeCamera::ReturnToPlayer(std::optional<float> distance) {
  const auto* character = PlayerFigure(map_);
  if (character == nullptr) return;
  const auto move = [this, distance] {
    if (distance) map_.rig->zoom().SetIdealAmountZ(*distance);
    TakeToPlayer();
  };
  if (IsInView(character->position())) return move();
  Run(Travel([this, move] {
    if (const auto* player = PlayerFigure(map_)) map_.rig->target().SetRootAmount(player->position(), false);
    move();
  }));
}

bool HomeCamera::IsInView(const glm::vec3& position) const {
  constexpr float kNear = 5000;  // from the camera; a tilted view reaches to the horizon
  const glm::vec3 place = PlaceOfMap(map_) * glm::vec4(position, 1);
  const glm::vec3 at = engine::Camera::Main()->WorldToViewport(place);
  return at == glm::clamp(at, {0, 0, 0}, {1, 1, kNear});
}

engine::Steps HomeCamera::Travel(std::function<void()> move, double longest) {
  constexpr float kFade = .5f;  // seconds
  auto picture = std::make_shared<char>();
  lastPicture_ = picture;
  map_.crossFade->Hold(picture);
  co_await engine::NextFrame{};
  move();
  co_await Arrive(longest);
  picture.reset();
  map_.crossFade->BeginCrossfade(kFade);
}

engine::Steps HomeCamera::Arrive(double longest) {
  constexpr int kQuiet = 8;  // frames without a move, a request or a mesh to build
  const auto& connections = *framework::ConnectionManager::instance();
  const double latest = engine::GameTime() + longest;
  for (int quiet = 0; quiet < kQuiet && engine::GameTime() < latest; ++quiet) {
    if (!map_.rig->zoom().isViewpointStopped() || map_.builders->isBusy() || connections.IsLoading() ||
        map_.walkPicture->isAwaited())
      quiet = -1;
    co_await engine::NextFrame{};
  }
}

void HomeCamera::Stage(const engine::GeoPoint& location, std::optional<int> zoomLevelIndex) {
  CameraController& camera = *map_.rig;
  if (zoomLevelIndex) camera.zoom().SetZoomLevelIndex(*zoomLevelIndex);
  camera.target().SetStagedMode(true);
  camera.target().SetRootAmount(
      tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), location), !isTravelling());
}

void HomeCamera::EndStaging() {
  if (map_.rig) map_.rig->target().SetStagedMode(false);
}

engine::Steps HomeCamera::Settle() {
  const Busy busy = screen_->Hold();
  co_await engine::Seconds{1};
  EndStaging();
}

// Zooms out as far as necessary, because all blocks nearby may be painted.
engine::Steps HomeCamera::ShowPaintable() {
  constexpr float kMiddle = .4f;  // share of the view, from its centre, that is clear of the buttons
  constexpr int kFrames = 2;      // frames until the map has selected the blocks
  while (isTravelling()) co_await engine::NextFrame{};
  for (int frame = 0; frame < kFrames; ++frame) co_await engine::NextFrame{};
  if (screen_->fieldMode() != FieldMode::Remote) co_return;
  CameraZoom& zoom = map_.rig->zoom();
  const glm::vec3 centre = map_.rig->root().position() + map_.rig->target().rootRelativePosition();
  // The middle of a long round may be far from all of its blocks.
  const glm::vec3 onWalk = map_.walkPicture->NearestTo(centre);
  if (map_.walkPicture->shown() > 0 && !map_.rig->target().isLookAtMode() && IsInView(onWalk)) {
    map_.rig->target().SetRootAmount(onWalk, false);
    zoom.SetZoomLevelIndex(kBlocksZoomLevel);
    co_return;
  }
  const CityBlockManager& city = *map_.city;
  float nearest = std::numeric_limits<float>::infinity();
  city.ForEachBlock([&](const CityBlock& block) {
    if (city.taps().IsRemoteTapTarget(block.uniqId()) && !city.selection().IsInCircle(block.uniqId()))
      nearest = std::min(nearest, glm::distance(centre, block.position()));
  });
  const auto isInSight = [&](int row) {
    const glm::vec2 ground =
        GroundSeenFrom(-kZoomLevels[row].distance, engine::Camera::Main()->aspectRatio());
    return kMiddle * std::min(ground.x, ground.y) > nearest;
  };
  int row = zoom.zoomLevelIndex();
  while (row > kBlocksZoomLevel && !isInSight(row)) --row;
  zoom.SetZoomLevelIndex(std::max(row, kBlocksZoomLevel));
}

void HomeCamera::KeepViewOfWalk() {
  auto& kept = screen_->visit.viewBefore;
  if (screen_->fieldMode() != FieldMode::Normal) {
    if (!kept) kept = view();
  } else if (kept) {
    GoBackTo(*std::exchange(kept, std::nullopt));
  }
}

// Returns the current view. In remote mode it has no place, so that the view returns to the player
// afterwards.
MapView HomeCamera::view() const {
  const CameraController& camera = *map_.rig;
  const float distance = camera.zoom().idealAmountZ();
  if (screen_->fieldMode() == FieldMode::Remote || camera.target().isLookAtMode()) return {distance, {}};
  return {distance, tiles::Convert::WorldPositionToLocation(
                        map_.centre->centerLocation(),
                        camera.root().position() + camera.target().rootRelativePosition())};
}

void HomeCamera::GoBackTo(const MapView& before) {
  CameraZoom& zoom = map_.rig->zoom();
  zoom.SetNearViewLock(ViewLockMode::Normal, false);
  screen_->visit.isFreeCamera = before.place.has_value();
  if (!before.place)
    return ReturnToPlayer(std::exchange(screen_->visit.distanceBeforeWalk, {}).value_or(before.distance));
  zoom.SetIdealAmountZ(before.distance);
  map_.rig->target().GlideTo(
      tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), *before.place));
}

// ---- Turning

void HomeCamera::TurnWithPlayer(bool turns) {
  map_.rig->turning().SetCompassAndGyroMode(turns);
  aids().SetGyro(turns, screen_->fieldMode() == FieldMode::Normal);
}

// Returns to the player. If the map is already there, it zooms in to the street.
void HomeCamera::OnClickReset() {
  CameraZoom& zoom = map_.rig->zoom();
  if (!screen_->visit.isFreeCamera && zoom.zoomLevelIndex() < kFirstZoom)
    zoom.SetZoomLevelIndex(std::min(kFirstZoom, zoom.GetNearLimit()));
  ReturnToPlayer(std::exchange(screen_->visit.distanceBeforeWalk, {}));
}

void HomeCamera::OnClickCompass() {
  if (map_.rig->turning().compassAndGyroMode()) aids().TellGyro(false);
  TurnWithPlayer(false);
  map_.rig->turning().ResetRotation();
}

void HomeCamera::OnClickGyro() {
  TurnWithPlayer(!map_.rig->turning().compassAndGyroMode());
  aids().TellGyro(map_.rig->turning().compassAndGyroMode());
}

}  // namespace screens
