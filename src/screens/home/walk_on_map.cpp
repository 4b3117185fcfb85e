#include "screens/home/walk_on_map.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <set>
#include <span>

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

using Way = std::span<const field::KeptWalk::Points::value_type>;

// Distances of the camera: the smallest one, and those from which painted blocks and quarters are still
// visible. A little nearer, the veil of the quarters would lie over the blocks.
constexpr float kNearest = 280, kBlocksVisible = 3230, kQuartersVisible = 40'000;

GeoPoint PlaceOf(const Way::value_type& point) { return {point.lat, point.lng}; }

double Distance(const Way::value_type& from, const Way::value_type& to) {
  return glm::length(engine::Way(PlaceOf(from), PlaceOf(to)));
}

// Returns the length of a way. At rest, errors add up to kilometres, so only places that are apart count.
double LengthOf(Way way) {
  constexpr double kApart = 50;  // metres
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

// Whether nobody goes this way on foot, or two walks were recorded at different places.
bool IsRide(const Way::value_type& from, const Way::value_type& to) {
  constexpr double kFastest = 400. / 60, kAnother = 1000;  // metres per second; metres
  constexpr double kMinute = 60, kHour = 3600;
  const double seconds = static_cast<double>(to.timestamp - from.timestamp) / 1000,
               metres = Distance(from, to);
  return metres > kFastest * std::max(kMinute, seconds) || (seconds > kHour && metres > kAnother);
}

// Returns the longest part of a way between its rides, or its end if it has only rides. Of parts that are
// about as long, it is the newest.
Way LongestWalk(Way way) {
  constexpr std::uint64_t kMinute = 60'000;  // milliseconds
  constexpr double kAsLong = .9;
  Way longest = way.last(1);
  const auto compare = [&](auto begin, auto end) {
    if (begin < end && LengthOf({begin, end}) > kAsLong * LengthOf(longest)) longest = {begin, end};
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

// Waits until the player has come to rest, and shows the walk.
void WalkOnMap::OnUpdate() {
  constexpr double kMoment = 2;  // seconds
  GoBack();
  if (!screen_->m_Home->isOpen()) return;
  const double now = engine::GameTime();
  const auto* character = field::PlayerFigure(map_);
  const bool isWalking = character != nullptr && character->speedKPH() > 0,
             isMoving = !map_.rig->gestures().MayClick() || !map_.rig->zoom().isViewpointStopped(),
             isPressing = engine::EventSystem::Current().lastInput() == engine::RealTime();
  if (isWalking || isMoving || isPressing) activeAt_ = now;
  // Whoever touches the map has seen enough in a moment, but nothing opens under the finger.
  if (now < watchedUntil_ && (isMoving || isPressing)) watchedUntil_ = now + kMoment;
  if (isWalking) watchedUntil_ = std::min(watchedUntil_, now + kMoment);  // the map goes back first
  const bool isTaken = screen_->m_Home->isInputLocked() || screen_->isBusy() || ui::Dialog::IsAnyOpen() ||
                       screen_->fieldMode() != FieldMode::Normal;
  auto& states = map_.city->states();
  if (!screen_->isBusy() &&
      (isWalking || screen_->fieldMode() != FieldMode::Normal || map_.keptWalk->unseen().empty()))
    states.ShowPaint(states.heldPaint());
  const bool isDue = !map_.keptWalk->unseen().empty() && !map_.keptWalk->isCounting();
  if (isDue && !isTaken && now > activeAt_ + kMoment) Run(Show());
}

// Whether the player looks at a walk, or reads what it has brought, which comes before its celebrations. Any
// answer may bring the new rank while the walk is still being counted.
bool WalkOnMap::IsWatched() const {
  const auto* log = ui::InformationLogManager::instance();
  return engine::GameTime() < watchedUntil_ || (log != nullptr && log->m_NoticeLogManager.IsUrgent()) ||
         (map_.keptWalk->isCounting() && game_.work.announces().ExistsRankup());
}

// The first steps afterwards lead back to the player, unless the map was moved in the meantime.
void WalkOnMap::GoBack() {
  auto& before = screen_->visit.distanceBeforeWalk;
  const bool isOver = map_.keptWalk->unseen().empty();
  if (!before || !isOver || screen_->isBusy() || screen_->fieldMode() != FieldMode::Normal) return;
  if (!stood_) Remember();  // another screen was open
  if (!map_.rig->gestures().MayClick() || map_.rig->zoom().idealAmountZ() != staged_) {
    before.reset();
  } else if (HasGoneOn()) {
    screen_->camera().ReturnToPlayer(std::exchange(before, {}));
  }
}

void WalkOnMap::Remember() {
  stood_ = map_.centre->playerLocation();
  staged_ = map_.rig->zoom().idealAmountZ();
}

// Whether the player has walked on since the walk was shown. Receivers tremble while the player stands still,
// and positions far from the map's centre are rounded.
bool WalkOnMap::HasGoneOn() const {
  const engine::Location& location = *engine::Services::Current().location;
  const double trembles = location.isSteered() ? 1 : std::max(20., location.GetData().accuracy);  // metres
  const auto now = map_.centre->playerLocation();
  return now && stood_ && glm::length(engine::Way(*stood_, *now)) > trembles;
}

engine::Steps WalkOnMap::Show() {
  constexpr double kLook = 8;  // seconds
  const Busy busy = screen_->Hold();
  auto& before = screen_->visit.distanceBeforeWalk;
  if (!before) before = map_.rig->zoom().idealAmountZ();
  co_await screen_->camera().Travel([&] {
    map_.keptWalk->GoOnFromEnd();
    walk_ = map_.keptWalk->unseen();
    held_ = map_.city->states().heldPaint();
    Stage(false);
  });
  Remember();
  co_await TakeColour();
  if (!HasGoneOn()) Stage(true);
  co_await engine::Until{[this] { return map_.rig->zoom().isViewpointStopped(); }};
  screen_->camera().EndStaging();
  map_.keptWalk->EndShowing(walk_);
  activeAt_ = engine::GameTime();
  watchedUntil_ = activeAt_ + kLook;
}

// Paints the blocks one after another, as the walk has passed them. The longer it was, the faster.
engine::Steps WalkOnMap::TakeColour() {
  constexpr double kEach = .3, kLongest = 6;  // seconds
  constexpr double kSpread = 2;               // seconds until a block is full of colour
  const std::vector<Paint> paint = PaintInView();
  double next = engine::GameTime();
  const auto pause = [&](double seconds) {
    next += seconds;
    return engine::Until{[&] { return engine::GameTime() >= next || HasGoneOn(); }};
  };
  for (const auto& [blockId, from] : paint) {
    if (HasGoneOn()) break;
    map_.city->states().ShowPaint(blockId, from);
    co_await pause(std::min(kEach, kLongest / paint.size()));
  }
  if (!paint.empty()) co_await pause(kSpread);
  map_.city->states().ShowPaint(held_);
}

// Returns the blocks in view that still wait for their colour, in the order of the walk.
std::vector<WalkOnMap::Paint> WalkOnMap::PaintInView() const {
  std::vector<Paint> paint;
  std::set<std::string> found;
  field::CityBlockManager& city = *map_.city;
  for (const auto& point : walk_) {
    const glm::vec3 at =
        tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), PlaceOf(point));
    if (!screen_->camera().IsInView(at)) continue;
    for (const field::CityBlock* block : city.BlocksNear(at, point.radius)) {
      const std::string& id = block->uniqId();
      if (city.states().IsPaintHeld(id) && city.visits().Overlaps(id, at, point.radius) &&
          found.insert(id).second)
        paint.push_back({id, block->GetPositionCloseToTapped(at)});
    }
  }
  return paint;
}

// Shows the walk. If it is long, shows its blocks at the end, or all of it `fromAfar`.
void WalkOnMap::Stage(bool fromAfar) {
  // Between these distances, quarters lie over the blocks, or are too large to show a way.
  constexpr float kVeiledFrom = 1390, kQuartersTell = 7000;
  constexpr float kCutFrom = 5000;  // from here on, the blocks of the whole walk don't fit into the picture
  const float aspectRatio = engine::Camera::Main()->aspectRatio();
  GeoBox area;
  float distance = 0;
  const auto see = [&](float farthest) {
    area = AreaOf(LongestWalk(walk_), field::GroundSeenFrom(farthest, aspectRatio) * field::kClearOfControls);
    const glm::vec2 size = engine::Way(area.southWest, area.northEast);
    distance =
        std::clamp(field::DistanceToSee(size / field::kClearOfControls, aspectRatio), kNearest, farthest);
  };
  see(kQuartersVisible);
  if (distance > kCutFrom && !(fromAfar && distance > kQuartersTell)) see(kBlocksVisible);
  if (distance > kVeiledFrom && distance < kQuartersTell) distance = kBlocksVisible;
  screen_->camera().Stage({(area.southWest.latitude + area.northEast.latitude) / 2,
                           (area.southWest.longitude + area.northEast.longitude) / 2},
                          std::nullopt);
  staged_ = -distance;
  map_.rig->zoom().SetIdealAmountZ(staged_);
}

}  // namespace screens
