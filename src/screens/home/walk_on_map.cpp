#include "screens/home/walk_on_map.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <span>

#include "engine/render/camera.h"
#include "engine/scene/now.h"
#include "engine/services/fixes.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/camera/camera_controller.h"
#include "field/camera/cross_fade_camera.h"
#include "field/player/character_object_manager.h"
#include "field/walk/kept_walk.h"
#include "field/world/map.h"
#include "framework/connection/connection_manager.h"
#include "screens/home/home_camera.h"
#include "ui/dialogs/dialog.h"

namespace screens {

using engine::GeoBox;
using engine::GeoPoint;

namespace {

using Way = std::span<const field::KeptWalk::Points::value_type>;

constexpr float kMargin = 1.5f;      // for the buttons around the map
constexpr float kFarthest = 40'000;  // distance of the camera from which painted quarters are still visible

GeoPoint PlaceOf(const Way::value_type& point) { return {point.lat, point.lng}; }

// Returns the part of a way after its last ride.
Way LastWalk(Way way) {
  constexpr std::uint64_t kMinute = 60'000;  // milliseconds
  constexpr double kRide = 400;              // metres; nobody runs this far in a minute
  auto begin = way.begin();
  for (auto before = begin, point = begin; point != way.end(); ++point) {
    while (before->timestamp + kMinute < point->timestamp) ++before;
    if (glm::length(engine::Way(PlaceOf(*before), PlaceOf(*point))) > kRide) begin = point;
  }
  return {begin, way.end()};
}

// Returns the area of a way, or of as much of its end as fits into `most` metres.
GeoBox AreaOf(Way way, const glm::vec2& most) {
  GeoBox area{PlaceOf(way.back()), PlaceOf(way.back())};
  for (auto point = way.rbegin(); point != way.rend(); ++point) {
    GeoBox larger = area;
    larger.Include(PlaceOf(*point));
    if (glm::any(glm::greaterThan(glm::vec2(engine::Way(larger.southWest, larger.northEast)), most))) break;
    area = larger;
  }
  return area;
}

}  // namespace

// Waits until the player has come to rest. What the walk has earned is celebrated after a moment, and may
// leave the map elsewhere: then the walk is shown again.
void WalkOnMap::OnUpdate() {
  constexpr double kMoment = 2;  // seconds
  const auto& way = map_.keptWalk->unseen();
  if (way.empty() || map_.keptWalk->isCounting() || !screen_->m_Home->isOpen()) return;
  const double now = engine::GameTime();
  const auto* character = field::PlayerFigure(map_);
  const bool isShown = shown_ == way.size();
  const bool isTaken =
      screen_->isBusy() || ui::Dialog::IsAnyOpen() || screen_->fieldMode() != FieldMode::Normal;
  const bool isActive =
      !map_.rig->gestures().MayClick() || (character != nullptr && character->speedKPH() > 0);
  const bool isZooming = !map_.rig->zoom().isViewpointStopped();  // after a celebration, also by itself
  if (isActive || isZooming || (isTaken && isShown)) activeAt_ = now;
  if (isTaken) {
    isInterrupted_ = true;
    return;
  }
  const bool isAtRest = now > activeAt_ + kMoment && !screen_->m_Home->isInputLocked();
  if (isShown && (isActive || (!isInterrupted_ && (isZooming || isAtRest)))) {
    shown_ = 0;
    map_.keptWalk->EndShowing();
  } else if (isAtRest) {
    Run(Show());
  }
}

// The last picture stays until the map has arrived.
engine::Steps WalkOnMap::Show() {
  constexpr double kLongest = 5;              // seconds
  constexpr int kQuiet = 8;                   // frames without a request or a mesh to build
  constexpr float kFade = .5f, kLook = 2.5f;  // seconds
  std::size_t shown = 0;
  {
    const Busy busy = screen_->Hold();
    auto picture = std::make_shared<char>();
    map_.crossFade->Hold(picture);
    co_await engine::NextFrame{};
    map_.keptWalk->GoOnFromEnd();
    shown = map_.keptWalk->unseen().size();
    Stage();
    const double latest = engine::GameTime() + kLongest;
    for (int quiet = 0; quiet < kQuiet && engine::GameTime() < latest; ++quiet) {
      if (map_.builders->isBusy() || framework::ConnectionManager::instance()->CurrentRequestCount() > 0)
        quiet = -1;
      co_await engine::NextFrame{};
    }
    picture.reset();
    map_.crossFade->BeginCrossfade(kFade);
    co_await engine::Seconds{kLook};
    screen_->camera().EndStaging();
  }
  shown_ = shown;
  isInterrupted_ = false;
  activeAt_ = engine::GameTime();
}

void WalkOnMap::Stage() {
  const float aspectRatio = engine::Camera::Main()->aspectRatio();
  const GeoBox area =
      AreaOf(LastWalk(map_.keptWalk->unseen()), field::GroundSeenFrom(kFarthest, aspectRatio) / kMargin);
  const glm::vec2 size = engine::Way(area.southWest, area.northEast);
  screen_->camera().Stage({(area.southWest.latitude + area.northEast.latitude) / 2,
                           (area.southWest.longitude + area.northEast.longitude) / 2},
                          field::kNearViewFirstZoom);
  field::CameraZoom& zoom = map_.rig->zoom();
  zoom.SetIdealAmountZ(std::min(zoom.idealAmountZ(), -field::DistanceToSee(kMargin * size, aspectRatio)));
}

}  // namespace screens
