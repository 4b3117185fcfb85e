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
#include "field/effects/energy_ball_manager.h"
#include "field/player/character_object_manager.h"
#include "field/regions/walk_picture.h"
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

constexpr float kFastest = 480;  // metres per second at which the map still goes calmly along a walk
constexpr double kLook = 4;      // seconds in which the player looks at a walk that was shown

// Distances of the camera: from kVeiledFrom on, the veil of the quarters lies over the blocks, but not at
// kUnveiled. Farther away, towns fade in over them, and cover them from kCoveredFrom on.
constexpr float kVeiledFrom = 1390, kUnveiled = 3230, kCoveredFrom = 4530;
constexpr float kShort = 1000;  // metres; such a way would be small among the towns

}  // namespace

// Waits until the player has come to rest, and shows the next walk.
void WalkOnMap::OnUpdate() {
  constexpr std::size_t kMost = 3;  // walks; of a whole collection, the others just have their colour
  constexpr double kRest = 1;       // seconds
  constexpr double kMoment = 2;     // seconds without news after the player has done something
  constexpr double kFewSteps = 60;  // seconds; a receiver tells no sooner that the player walks on
  if (!screen_->m_Home->isOpen() || isShowing() || screen_->camera().isTravelling()) return;
  const double now = engine::GameTime();
  if (screen_->fieldMode() != FieldMode::Normal) {  // the view of the walk comes back afterwards
    restsAt_ = std::max(restsAt_, now + kRest);
    return map_.city->states().ShowPaint();
  }
  if (!stood_) {  // another screen was open; the player may walk on at once, or still look at the last walk
    restsAt_ = std::max(restsAt_, now + kRest);
    if (screen_->visit.distanceBeforeWalk) watchedUntil_ = now + kLook;
    Remember();
  }
  const bool isZooming = map_.rig->zoom().idealAmountZ() != staged_;
  const bool isTouching = isZooming || !map_.rig->gestures().MayClick() ||
                          engine::EventSystem::Current().lastInput() == engine::RealTime();
  const bool isDue = !map_.keptWalk->unseen().empty();
  // Nothing opens under the finger, nor just before a walk.
  if (isTouching && (isDue || now < watchedUntil_)) watchedUntil_ = std::max(watchedUntil_, now + kMoment);
  const bool hasGoneOn = HasGoneOn();
  const bool isSteered = engine::Services::Current().location->isSteered();
  if (isTouching || hasGoneOn)
    restsAt_ = std::max(restsAt_, now + (hasGoneOn && !isSteered ? kFewSteps : kRest));
  if (hasGoneOn) PaintAround();
  if (!screen_->isBusy()) GoBack(hasGoneOn);
  if (hasGoneOn || isZooming) Remember();
  const bool isResting = now > restsAt_ && now > watchedUntil_ - kRest;
  if (!isDue || map_.keptWalk->isCounting() || !isResting || IsTaken()) return;
  map_.keptWalk->KeepNewest(kMost);  // files that were added together come in any order
  Run(Show());
}

void WalkOnMap::End() {
  if (!isShowing()) return;
  map_.keptWalk->EndShowing(map_.keptWalk->unseen().size());
  map_.walkPicture->Show();
}

// While the walk is being counted, any answer may bring the new rank.
bool WalkOnMap::IsWatched() const {
  const auto* log = ui::InformationLogManager::instance();
  return isShowing() || engine::GameTime() < watchedUntil_ ||
         (log != nullptr && log->m_NoticeLogManager.IsUrgent()) ||
         (map_.keptWalk->isCounting() && !map_.keptWalk->isDelayed());
}

// Whether the player sees something else. Energy that is flying would stand still on the way to the walk.
bool WalkOnMap::IsTaken() const {
  return IsCovered() || screen_->m_Home->isInputLocked() || screen_->isBusy() ||
         map_.energyBalls->aliveCount() > 0;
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
  const double trembles =
      location.isSteered() ? 1 : std::max(60., 2 * location.GetData().accuracy);  // metres
  const auto now = map_.centre->playerLocation();
  return now && stood_ && glm::length(engine::Way(*stood_, *now)) > trembles;
}

// ---- The show

engine::Steps WalkOnMap::Show() {
  constexpr float kLongest = 45;  // seconds; of a longer walk, the map shows the end
  constexpr float kWorth = 500;   // metres that are worth the time for each new block
  // Seconds: what is still missing comes while the map goes on, or else before it shows the whole walk.
  constexpr double kArrival = 1.5, kWhole = 4, kTap = .5;
  const auto show = std::make_shared<char>();
  show_ = show;
  auto& before = screen_->visit.distanceBeforeWalk;
  if (!before) before = map_.rig->zoom().idealAmountZ();
  const ShownWay way = ShownWay::Choose(map_.keptWalk->unseen().front());
  const bool isNew = float(map_.city->states().heldPaints()) * kWorth > way.length();
  // What was painted before stands out only from afar.
  const float nearest = way.length() > kShort ? kCoveredFrom : 0;
  staged_ = -(isNew ? DistanceToSee(way) : std::max(nearest, DistanceToSeeAll(way)));
  const float begin = isNew ? std::max(0.f, way.length() - kLongest * kFastest) : way.length();
  const auto move = [&] {
    map_.keptWalk->GoOnFromEnd();
    map_.walkPicture->Forget();
    if (!isNew) {
      LoadPicture(way);
      map_.walkPicture->Show();
    }
    map_.rig->zoom().SetIdealAmountZ(staged_);
    map_.rig->target().SetRootAmount(PositionOf(way, MiddleAt(way, begin)), false);
  };
  co_await screen_->camera().Travel(move, isNew ? kArrival : kWhole);
  stood_ = map_.centre->playerLocation();
  shownAt_ = engine::RealTime();
  if (isNew) {
    LoadPicture(way);
    co_await GoAlong(way, begin);
  }
  const bool hasSeenEnough = HasSeenEnough();
  map_.walkPicture->Show();
  if (isNew && !hasSeenEnough) co_await ShowAll(way);
  map_.keptWalk->EndShowing(hasSeenEnough ? map_.keptWalk->unseen().size() : 1);
  watchedUntil_ = engine::GameTime() + kLook;
  if (!hasSeenEnough) co_return;
  map_.energyBalls->SetTargetPosition({});  // they were on their way across the picture from afar
  co_await engine::Seconds{kTap};           // the tap wasn't meant for the map
}

bool WalkOnMap::IsCovered() const { return ui::Dialog::IsAnyOpen() || !engine::Screen::isSeen(); }

// Whoever taps something or walks on has seen enough.
bool WalkOnMap::HasSeenEnough() const {
  return engine::EventSystem::Current().lastInput() > shownAt_ || HasTakenOver();
}

// Whether the player moves the map, or needs another part of it.
bool WalkOnMap::HasTakenOver() const {
  return HasGoneOn() || screen_->fieldMode() != FieldMode::Normal || !map_.rig->gestures().MayClick() ||
         map_.rig->zoom().idealAmountZ() != staged_ || map_.rig->target().isLookAtMode() ||
         screen_->camera().isTravelling();
}

// Returns the distance from which all of the way can be seen, or its blocks if it is too long for that.
float WalkOnMap::DistanceToSee(const ShownWay& way) const {
  constexpr float kNearest = 280;
  if (way.length() == 0) return kVeiledFrom;  // a ride, beside which blocks may glow
  const float distance =
      field::DistanceToSee(SizeOf(way) / field::kClearOfControls, engine::Camera::Main()->aspectRatio());
  return distance > kVeiledFrom ? kUnveiled : std::max(distance, kNearest);
}

// Returns the distance from which all of the way can be seen between the controls. If that is too far, the
// map stays as near as during the show.
float WalkOnMap::DistanceToSeeAll(const ShownWay& way) const {
  constexpr float kFarthest = 43'000;     // farther away, larger regions replace the towns
  constexpr glm::vec2 kClear(.7f, .66f);  // share of the picture; a face at its edge may touch a control
  constexpr float kBlocks = 100;          // both sides together
  const float fitting =
      field::DistanceToSee((SizeOf(way) + kBlocks) / kClear, engine::Camera::Main()->aspectRatio());
  const bool isNear = way.length() <= kShort || fitting <= kUnveiled || fitting > kFarthest;
  return isNear ? DistanceToSee(way) : std::max(fitting, kCoveredFrom);
}

void WalkOnMap::LoadPicture(const ShownWay& way) const {
  constexpr float kStep = 25;  // metres
  if (way.length() <= kShort) return;
  std::vector<field::WalkPicture::Circle> circles;
  for (float gone = 0; gone < way.length() + kStep; gone += kStep) {
    const ShownWay::Place place = way.At(gone);
    circles.push_back({place.position, place.radius});
  }
  map_.walkPicture->Load(way.start(), std::move(circles));
}

// Moves the map away until all of the way is in the picture.
engine::Steps WalkOnMap::ShowAll(const ShownWay& way) {
  constexpr float kPatience = 3, kMove = 2.2f;  // seconds
  const float from = -staged_, to = DistanceToSeeAll(way);
  if (to == from) co_return;
  const double latest = engine::GameTime() + kPatience;
  while (!map_.walkPicture->isLoaded() && engine::GameTime() < latest && !HasTakenOver())
    co_await engine::NextFrame{};
  if (!map_.walkPicture->isLoaded()) co_return;
  field::CameraTarget& target = map_.rig->target();
  const glm::vec3 start =
      map_.rig->root().position() + target.rootRelativePosition() - PositionOf(way, glm::vec3(0));
  for (float share = 0; share < 1 && !HasTakenOver(); co_await engine::NextFrame{}) {
    if (IsCovered()) continue;
    share = std::min(1.f, share + engine::Engine::Current().clock().delta / kMove);
    const float distance = from * std::pow(to / from, glm::smoothstep(0.f, 1.f, share));
    staged_ = -distance;
    map_.rig->zoom().SetIdealAmountZ(staged_);
    target.GlideTo(PositionOf(way, glm::mix(start, way.middle(), (distance - from) / (to - from))));
  }
}

// Returns the size of the way's upright frame in the picture.
glm::vec2 WalkOnMap::SizeOf(const ShownWay& way) const {
  return field::SizeTurned({way.size().x, way.size().z}, map_.rig->turning().GetPivotAngle().y);
}

// Returns the middle of the picture when the map has gone this far. It stays where it is if all of the way
// can be seen there. Otherwise, it is some way behind, because blocks are still taking colour there.
glm::vec3 WalkOnMap::MiddleAt(const ShownWay& way, float gone) const {
  constexpr float kRoom = 1.05f, kEdge = .42f;  // half a block may be cut off, but not the player's face
  constexpr float kBehind = .35f;               // share of the smaller side
  constexpr int kPlaces = 12;                   // on the way behind: their mean moves evenly
  const glm::vec2 ground = field::GroundSeenFrom(-staged_, engine::Camera::Main()->aspectRatio());
  // In a tall window, the words about the walk reach across the picture until its end.
  const bool isCovered = ground.y > ground.x && gone < way.length();
  const glm::vec2 clear = isCovered ? field::kClearOfControls : glm::vec2(1);
  if (glm::all(glm::lessThan(SizeOf(way), kRoom * clear * ground))) {
    const glm::vec3 here = way.At(gone).position, reach = kEdge * glm::vec3(ground.x, 0, ground.y);
    return glm::clamp(way.middle(), here - reach, here + reach);
  }
  const float step = kBehind * std::min(ground.x, ground.y) / kPlaces;
  glm::vec3 sum(0);
  for (int i = 0; i < kPlaces; ++i) sum += way.At(std::min(gone, way.length()) - step * i).position;
  return sum / float{kPlaces};
}

glm::vec3 WalkOnMap::PositionOf(const ShownWay& way, const glm::vec3& place) const {
  return tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), way.start()) + place;
}

// Goes along the way, and lets the blocks beside it take colour, one after another. The longer it is, the
// faster. What covers the map in the meantime interrupts this, and so do blocks that are still loading.
engine::Steps WalkOnMap::GoAlong(const ShownWay& way, float gone) {
  constexpr float kStep = 10, kKilometre = 5;  // metres; seconds for a way of this length
  constexpr float kFade = .5f, kSpread = 1;  // seconds until the picture is clear, and a block full of colour
  constexpr float kSmooth = 3;               // share of the remaining way that the picture moves in a second
  const float fitting = std::sqrt((way.length() - gone) * 1000) / kKilometre;
  const float pace = std::clamp(fitting, 50.f, kFastest);
  const float end = way.length() + kSpread * pace;
  float patience = 5;  // seconds; without a connection, nothing loads
  glm::vec3 middle = MiddleAt(way, gone);
  bool isCovered = false;
  for (float now = gone - kFade * pace; now < end; co_await engine::NextFrame{}) {
    if (isCovered) shownAt_ = engine::RealTime();  // a tap in the window isn't meant for the map
    if (HasSeenEnough()) break;
    isCovered = IsCovered();
    if (isCovered) continue;
    const float delta = engine::Engine::Current().clock().delta;
    const ShownWay::Place place = way.At(gone);
    if (patience > 0 && !map_.city->IsComplete(PositionOf(way, place.position), place.radius)) {
      patience -= delta;
    } else {
      now += pace * delta;
    }
    for (; gone < now; gone += kStep) PaintNext(way, gone);
    middle = glm::mix(middle, MiddleAt(way, gone), std::min(1.f, kSmooth * delta));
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
  if (character == nullptr || map_.city->states().heldPaints() == 0) return;
  const glm::vec3 at = character->position();
  const auto near = map_.city->BlocksNear(at, kSight);
  for (const field::CityBlock* block : near)
    map_.city->states().ShowPaint(block->uniqId(), block->GetPositionCloseToTapped(at));
}

}  // namespace screens
