#include "screens/home/walk_on_map.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/engine.h"
#include "engine/scene/maths.h"
#include "engine/scene/now.h"
#include "engine/services/fixes.h"
#include "engine/services/services.h"
#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_visits.h"
#include "field/player/character_object_manager.h"
#include "field/walk/kept_walk.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "screens/home/home_camera.h"
#include "screens/home/shown_way.h"
#include "tiles/convert.h"
#include "ui/dialogs/dialog.h"
#include "ui/logs/information_log_manager.h"

namespace screens {

namespace {

constexpr double kMoment = 2;  // seconds without news after the player has done something

}  // namespace

// Waits until the player has come to rest, and shows the next walk.
void WalkOnMap::OnUpdate() {
  constexpr std::size_t kMost = 3;  // walks; of a whole collection, the others just have their colour
  constexpr double kRest = 1;       // seconds
  constexpr double kFewSteps = 30;  // seconds; a receiver tells no sooner that the player walks on
  if (!screen_->m_Home->isOpen() || isShowing()) return;
  const double now = engine::GameTime();
  const bool isTouching = !map_.rig->gestures().MayClick() || !map_.rig->zoom().isViewpointStopped() ||
                          engine::EventSystem::Current().lastInput() == engine::RealTime();
  const bool isDue = !map_.keptWalk->unseen().empty();
  // Nothing opens under the finger, nor just before a walk.
  if (isTouching && (isDue || now < watchedUntil_)) watchedUntil_ = now + kMoment;
  if (!stood_) Remember();  // another screen was open
  const bool hasGoneOn = HasGoneOn();
  const bool isSteered = engine::Services::Current().location->isSteered();
  if (isTouching || hasGoneOn)
    restsAt_ = std::max(restsAt_, now + (hasGoneOn && !isSteered ? kFewSteps : kRest));
  if (hasGoneOn) PaintAround();
  if (screen_->fieldMode() != FieldMode::Normal) map_.city->states().ShowPaint();
  if (!screen_->isBusy() && screen_->fieldMode() == FieldMode::Normal) GoBack(hasGoneOn);
  if (hasGoneOn) Remember();
  const bool isResting = now > restsAt_ && now > watchedUntil_ - kRest;
  if (!isDue || map_.keptWalk->isCounting() || !isResting || IsTaken()) return;
  map_.keptWalk->KeepNewest(kMost);  // files that were added together come in any order
  Run(Show());
}

// While the walk is being counted, any answer may bring the new rank.
bool WalkOnMap::IsWatched() const {
  const auto* log = ui::InformationLogManager::instance();
  return isShowing() || engine::GameTime() < watchedUntil_ ||
         (log != nullptr && log->m_NoticeLogManager.IsUrgent()) ||
         (map_.keptWalk->isCounting() && !map_.keptWalk->isDelayed());
}

// Whether the player sees something else.
bool WalkOnMap::IsTaken() const {
  return !engine::Screen::isSeen() || screen_->m_Home->isInputLocked() || screen_->isBusy() ||
         screen_->camera().isTravelling() || ui::Dialog::IsAnyOpen() ||
         screen_->fieldMode() != FieldMode::Normal;
}

// The first steps afterwards lead back to the player, unless the map was moved in the meantime.
void WalkOnMap::GoBack(bool hasGoneOn) {
  auto& before = screen_->visit.distanceBeforeWalk;
  if (!map_.rig->gestures().MayClick() || map_.rig->zoom().idealAmountZ() != staged_) before.reset();
  if (before && hasGoneOn) screen_->camera().ReturnToPlayer(std::exchange(before, {}));
}

void WalkOnMap::Remember() {
  stood_ = map_.centre->playerLocation();
  staged_ = map_.rig->zoom().idealAmountZ();
}

// Whether the player has walked on since then. Receivers tremble while the player stands still, and positions
// far from the map's centre are rounded.
bool WalkOnMap::HasGoneOn() const {
  const engine::Location& location = *engine::Services::Current().location;
  const double trembles = location.isSteered() ? 1 : std::max(20., location.GetData().accuracy);  // metres
  const auto now = map_.centre->playerLocation();
  return now && stood_ && glm::length(engine::Way(*stood_, *now)) > trembles;
}

// ---- The show

engine::Steps WalkOnMap::Show() {
  constexpr float kLongest = 25;          // seconds; of a longer walk, the map shows the end
  constexpr double kLook = 4, kTap = .5;  // seconds
  const auto show = std::make_shared<char>();
  show_ = show;
  auto& before = screen_->visit.distanceBeforeWalk;
  if (!before) before = map_.rig->zoom().idealAmountZ();
  const ShownWay way = ShownWay::Choose(map_.keptWalk->unseen().front());
  const bool isNew = map_.city->states().isHoldingPaint();
  staged_ = -DistanceToSee(way);
  const float begin = isNew ? std::max(0.f, way.length() - kLongest * CalmPace()) : way.length();
  co_await screen_->camera().Travel([&] {
    map_.keptWalk->GoOnFromEnd();
    map_.rig->zoom().SetIdealAmountZ(staged_);
    map_.rig->target().SetRootAmount(PositionOf(way, MiddleAround(way, begin)), false);
  });
  stood_ = map_.centre->playerLocation();
  shownAt_ = engine::RealTime();
  if (isNew) co_await GoAlong(way, begin);
  const bool hasSeenEnough = HasSeenEnough();
  map_.keptWalk->EndShowing(hasSeenEnough ? map_.keptWalk->unseen().size() : 1);
  watchedUntil_ = engine::GameTime() + (hasSeenEnough ? kMoment : kLook);
  if (hasSeenEnough) co_await engine::Seconds{kTap};  // the tap wasn't meant for the map
}

// Whoever taps something or walks on has seen enough.
bool WalkOnMap::HasSeenEnough() const {
  return engine::EventSystem::Current().lastInput() > shownAt_ || HasGoneOn() ||
         screen_->fieldMode() != FieldMode::Normal || map_.rig->zoom().idealAmountZ() != staged_;
}

// Returns the distance from which all of the way can be seen, or its blocks if it is too long for that.
float WalkOnMap::DistanceToSee(const ShownWay& way) const {
  // Distances of the camera: the smallest one, and the largest one from which painted blocks are visible.
  // Between the others, the veil of the quarters would lie over the blocks.
  constexpr float kNearest = 280, kVeiledFrom = 1390, kFarthest = 3230;
  const glm::vec2 size =
      field::SizeTurned({way.size().x, way.size().z}, map_.rig->turning().GetPivotAngle().y);
  const float distance =
      field::DistanceToSee(size / field::kClearOfControls, engine::Camera::Main()->aspectRatio());
  return distance > kVeiledFrom ? kFarthest : std::max(distance, kNearest);
}

glm::vec2 WalkOnMap::ground() const {
  return field::GroundSeenFrom(-staged_, engine::Camera::Main()->aspectRatio());
}

// Returns how far the map can go in a second so that the blocks take colour in the picture.
float WalkOnMap::CalmPace() const {
  constexpr float kCalm = .45f;  // share of the picture
  return kCalm * std::min(ground().x, ground().y);
}

// Returns the middle of the picture that shows a place of the way clear of the controls, with as much as
// possible of the way to it, which is still taking colour, and of the way that follows.
glm::vec3 WalkOnMap::MiddleAround(const ShownWay& way, float gone) const {
  constexpr float kStep = 10;
  constexpr glm::vec3 kClear(.76f, 0, .6f);  // share of the picture
  const glm::quat turn = engine::FromEuler({0, map_.rig->turning().GetPivotAngle().y, 0});
  const glm::quat back = glm::inverse(turn);
  const glm::vec3 picture(ground().x, 1, ground().y);
  const glm::vec3 clear = kClear * picture / 2.f, here = back * way.At(gone).position;
  glm::vec3 low = here, high = here;
  for (const float step : {-kStep, kStep}) {
    for (float at = std::min(gone, way.length()) + step; at > -kStep && at < way.length() + kStep;
         at += step) {
      const glm::vec3 place = back * way.At(at).position, lower = glm::min(low, place),
                      higher = glm::max(high, place);
      if (glm::any(glm::greaterThan(higher - lower, picture))) break;
      low = lower;
      high = higher;
    }
  }
  return turn * glm::clamp((low + high) / 2.f, here - clear, here + clear);
}

glm::vec3 WalkOnMap::PositionOf(const ShownWay& way, const glm::vec3& place) const {
  return tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), way.start()) + place;
}

// Goes along the way, and lets the blocks beside it take colour, one after another. The longer it is, the
// faster. What covers the map in the meantime interrupts this.
engine::Steps WalkOnMap::GoAlong(const ShownWay& way, float gone) {
  constexpr float kStep = 10, kSlowest = 50, kSmooth = 3;  // metres; metres per second; share per second
  constexpr float kKilometre = 5;                          // seconds for a way of this length
  constexpr float kFade = .5f, kSpread = 1;  // seconds until the picture is clear, and a block full of colour
  const float fitting = std::sqrt((way.length() - gone) * 1000) / kKilometre;
  const float pace = std::max(kSlowest, std::min(fitting, CalmPace()));
  const float end = way.length() + kSpread * pace;
  glm::vec3 middle = MiddleAround(way, gone);
  bool isCovered = false;
  for (float now = gone - kFade * pace; now < end; co_await engine::NextFrame{}) {
    if (isCovered) shownAt_ = engine::RealTime();  // a tap in the window isn't meant for the map
    if (HasSeenEnough()) break;
    isCovered = ui::Dialog::IsAnyOpen() || !engine::Screen::isSeen();
    if (isCovered) continue;
    const float delta = engine::Engine::Current().clock().delta;
    for (now += pace * delta; gone < now; gone += kStep) PaintNext(way, gone);
    middle = glm::mix(middle, MiddleAround(way, gone), std::min(1.f, kSmooth * delta));
    map_.rig->target().GlideTo(PositionOf(way, middle));
  }
}

// Lets the nearest block take colour of those that the player has reached at a place of the way.
void WalkOnMap::PaintNext(const ShownWay& way, float gone) {
  field::CityBlockManager& city = *map_.city;
  const ShownWay::Place place = way.At(gone);
  const glm::vec3 at = PositionOf(way, place.position);
  const field::CityBlock* nearest = nullptr;
  for (const field::CityBlock* block : city.BlocksNear(at, place.radius)) {
    const std::string& id = block->uniqId();
    if (!city.states().IsPaintHeld(id) || !city.visits().Overlaps(id, at, place.radius)) continue;
    if (nearest == nullptr || glm::distance(at, block->position()) < glm::distance(at, nearest->position()))
      nearest = block;
  }
  if (nearest != nullptr) city.states().ShowPaint(nearest->uniqId(), nearest->GetPositionCloseToTapped(at));
}

// Whoever walks while a recorded walk waits for its turn sees its blocks around take colour.
void WalkOnMap::PaintAround() {
  constexpr float kSight = 500;  // metres
  const auto* character = field::PlayerFigure(map_);
  if (character == nullptr || !map_.city->states().isHoldingPaint()) return;
  const glm::vec3 at = character->position();
  const auto near = map_.city->BlocksNear(at, kSight);
  for (const field::CityBlock* block : near)
    map_.city->states().ShowPaint(block->uniqId(), block->GetPositionCloseToTapped(at));
}

}  // namespace screens
