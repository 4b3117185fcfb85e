#include "screens/home/walk_on_map.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "engine/scene/now.h"
#include "engine/services/fixes.h"
#include "engine/services/services.h"
#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_visits.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "screens/home/home_camera.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/announce_manager.h"
#include "tiles/convert.h"
#include "ui/dialogs/dialog.h"
#include "ui/logs/information_log_manager.h"

namespace screens {

using engine::GeoBox;
using engine::GeoPoint;

namespace {

using Way = WalkOnMap::Way;

constexpr double kMoment = 2;  // seconds without news after the player has done something

// At rest, errors add up to kilometres, so only places of a walk count that are this many metres apart.
constexpr double kApart = 50;

GeoPoint PlaceOf(const Way::value_type& point) { return {point.lat, point.lng}; }

double Distance(const Way::value_type& from, const Way::value_type& to) {
  return glm::length(engine::Way(PlaceOf(from), PlaceOf(to)));
}

double LengthOf(Way way) {
  double metres = 0;
  auto last = way.begin();
  for (auto point = last; point != way.end(); ++point) {
    if (const double step = Distance(*last, *point); step > kApart) {
      metres += step;
      last = point;
    }
  }
  return metres;
}

// Whether nobody goes this way on foot.
bool IsRide(const Way::value_type& from, const Way::value_type& to) {
  constexpr double kFastest = 400. / 60, kMinute = 60;  // metres per second; seconds
  const double seconds = static_cast<double>(to.timestamp - from.timestamp) / 1000;
  return Distance(from, to) > kFastest * std::max(kMinute, seconds);
}

// Returns the longest part of a way between its rides, or its end if it has only rides. Of parts that are
// about as long, it is the newest.
Way LongestWalk(Way way) {
  constexpr std::uint64_t kMinute = 60'000;  // milliseconds
  constexpr double kAsLong = .9;
  Way longest = way.last(1);
  double metres = 0;
  const auto compare = [&](auto begin, auto end) {
    const double length = begin < end ? LengthOf({begin, end}) : 0;
    if (length <= kAsLong * metres) return;
    longest = {begin, end};
    metres = length;
  };
  auto begin = way.begin();
  for (auto before = begin, point = begin + 1; point < way.end(); ++point) {
    while (before + 1 < point && before->timestamp + kMinute < point->timestamp) ++before;
    if (!IsRide(*before, *point)) continue;
    compare(begin, before + 1);
    begin = point;
  }
  compare(begin, way.end());
  return longest;
}

// Returns as much of a way's end as can be shown calmly.
Way EndOf(Way way) {
  constexpr double kMost = 7000;  // metres
  while (LengthOf(way) > kMost) way = way.subspan(way.size() / 20 + 1);
  return way;
}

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

// Any answer may bring the new rank while the walk is still being counted.
bool WalkOnMap::IsWatched() const {
  const auto* log = ui::InformationLogManager::instance();
  return isShowing() || engine::GameTime() < watchedUntil_ ||
         (log != nullptr && log->m_NoticeLogManager.IsUrgent()) ||
         (map_.keptWalk->isCounting() && game_.work.announces().ExistsRankup());
}

// Whether the screen shows something else.
bool WalkOnMap::IsTaken() const {
  return screen_->m_Home->isInputLocked() || screen_->isBusy() || screen_->camera().isTravelling() ||
         ui::Dialog::IsAnyOpen() || screen_->fieldMode() != FieldMode::Normal;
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
  constexpr double kLook = 4, kTap = .5;  // seconds
  const auto show = std::make_shared<char>();
  show_ = show;
  auto& before = screen_->visit.distanceBeforeWalk;
  if (!before) before = map_.rig->zoom().idealAmountZ();
  const field::KeptWalk::Points walk = map_.keptWalk->unseen().front();
  const Way way = EndOf(LongestWalk(walk));
  const bool isNew = map_.city->states().isHoldingPaint();
  co_await screen_->camera().Travel([&] {
    map_.keptWalk->GoOnFromEnd();
    ChooseDistance(way);
    map_.rig->target().SetRootAmount(MiddleAround(way, isNew ? way.begin() : way.end() - 1), false);
  });
  co_await engine::Until{[] { return !ui::Dialog::IsAnyOpen(); }};  // a tap on the way may have opened one
  stood_ = map_.centre->playerLocation();
  shownAt_ = engine::RealTime();
  if (isNew) co_await GoAlong(way);
  const bool hasSeenEnough = HasSeenEnough();
  map_.keptWalk->EndShowing(hasSeenEnough ? map_.keptWalk->unseen().size() : 1);
  watchedUntil_ = engine::GameTime() + (hasSeenEnough ? kMoment : kLook);
  co_await engine::Seconds{kTap};  // the tap that has ended it isn't meant for the map
}

// Whoever taps something or walks on has seen enough.
bool WalkOnMap::HasSeenEnough() const {
  return engine::EventSystem::Current().lastInput() > shownAt_ || HasGoneOn() || ui::Dialog::IsAnyOpen() ||
         screen_->fieldMode() != FieldMode::Normal || map_.rig->zoom().idealAmountZ() != staged_;
}

// Chooses the distance from which all of the way can be seen, or its blocks if it is too long for that.
void WalkOnMap::ChooseDistance(Way way) {
  // Distances of the camera: the smallest one, and the largest one from which painted blocks are visible.
  // Between the others, the veil of the quarters would lie over the blocks.
  constexpr float kNearest = 280, kVeiledFrom = 1390, kFarthest = 3230;
  GeoBox area{PlaceOf(way[0]), PlaceOf(way[0])};
  for (const auto& point : way) area.Include(PlaceOf(point));
  const glm::vec2 size = engine::Way(area.southWest, area.northEast);
  const float distance =
      field::DistanceToSee(size / field::kClearOfControls, engine::Camera::Main()->aspectRatio());
  staged_ = distance > kVeiledFrom ? -kFarthest : -std::max(distance, kNearest);
  map_.rig->zoom().SetIdealAmountZ(staged_);
}

// Returns the middle of the picture that shows a point with as much as possible of the way to it, which is
// still taking colour, and of the way that follows.
glm::vec3 WalkOnMap::MiddleAround(Way way, Way::iterator point) const {
  const glm::vec2 most =
      field::GroundSeenFrom(-staged_, engine::Camera::Main()->aspectRatio()) * field::kClearOfControls;
  GeoBox area{PlaceOf(*point), PlaceOf(*point)};
  const auto fits = [&](const Way::value_type& more) {
    GeoBox larger = area;
    larger.Include(PlaceOf(more));
    if (glm::any(glm::greaterThan(glm::vec2(engine::Way(larger.southWest, larger.northEast)), most)))
      return false;
    area = larger;
    return true;
  };
  for (auto before = point; before != way.begin() && fits(before[-1]);) --before;
  for (auto next = point + 1; next != way.end() && fits(*next);) ++next;
  return (PositionOf(area.southWest) + PositionOf(area.northEast)) / 2.f;
}

// Goes along the way, and lets the blocks beside it take colour. The longer it is, the faster.
engine::Steps WalkOnMap::GoAlong(Way way) {
  constexpr double kStep = 10, kPace = 200;     // metres; metres per second at least
  constexpr double kLongest = 14, kSpread = 2;  // seconds; until a block is full of colour
  const double pace = std::max(kPace, LengthOf(way) / kLongest);
  double next = engine::GameTime();
  const auto pause = [&](double seconds) {
    next += seconds;
    return engine::Until{[&] { return engine::GameTime() >= next || HasSeenEnough(); }};
  };
  auto last = way.begin();
  double gone = 0;  // metres from there
  for (auto point = last; point != way.end(); ++point) {
    Paint(*point);
    const double step = Distance(*last, *point) - gone;
    if (step <= kStep) continue;
    gone += step;
    if (gone > kApart) {
      last = point;
      gone = 0;
    }
    map_.rig->target().GlideTo(MiddleAround(way, point));
    co_await pause(step / pace);
    if (HasSeenEnough()) co_return;
  }
  co_await pause(kSpread);
}

glm::vec3 WalkOnMap::PositionOf(const GeoPoint& place) const {
  return tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), place);
}

// Lets the blocks take colour that the player has reached at a point of the walk.
void WalkOnMap::Paint(const Way::value_type& point) {
  field::CityBlockManager& city = *map_.city;
  const glm::vec3 at = PositionOf(PlaceOf(point));
  const auto near = city.BlocksNear(at, point.radius);
  for (const field::CityBlock* block : near) {
    const std::string& id = block->uniqId();
    if (city.states().IsPaintHeld(id) && city.visits().Overlaps(id, at, point.radius))
      city.states().ShowPaint(id, block->GetPositionCloseToTapped(at));
  }
}

// Whoever walks while a recorded walk waits for its turn sees no unpainted blocks around.
void WalkOnMap::PaintAround() {
  constexpr float kSight = 500;  // metres
  const auto* character = field::PlayerFigure(map_);
  if (character == nullptr || !map_.city->states().isHoldingPaint()) return;
  const auto near = map_.city->BlocksNear(character->position(), kSight);
  for (const field::CityBlock* block : near) map_.city->states().ShowPaint(block->uniqId());
}

}  // namespace screens
