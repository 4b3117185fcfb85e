#include "field/regions/place_names.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <iterator>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/render/screen.h"
#include "field/camera/camera_controller.h"
#include "field/environment/environment.h"
#include "field/labels/taken_places.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/regions/region_block_manager.h"
#include "field/regions/walk_picture.h"
#include "field/world/map.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "state/game/session/block_paint.h"
#include "tiles/convert.h"
#include "ui/theme/parts.h"
#include "ui/widgets/text_outline.h"

namespace field {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kSize = 17, kHeight = 20, kDot = 6;
constexpr float kBesideDot = 10;  // distance between the middle of the dot and the name
constexpr float kFadeSeconds = .15f;

const Colour kInkByDay = theme::Rgb(0x3A3F36), kInkByNight = theme::Rgb(0xF1F3FF);
const Colour kRimByDay = theme::Rgb(0xFFFDF5, .85f), kRimByNight = theme::Rgb(0x151D40, .85f);
const Colour kWaterByDay = theme::Rgb(0x1F6A91), kWaterByNight = theme::Rgb(0x7FA0E6);

bool IsTown(const tiles::Place& place) { return place.type_id >= PlaceNames::kLargestTown; }

}  // namespace

void PlaceName::Build(Object& object) {
  PlaceName& label = object.Add<PlaceName>();
  RectOf(object).SetAnchors({0, 0});
  label.group_ = object.Add<CanvasGroup>();
  label.group_->SetTakesHits(false);
  Image& dot = theme::AddArea(object, "Dot", {kDot, kDot}, kInkByDay, kDot / 2);
  dot.SetTakesHits(false);
  label.dot_ = dot;
  Text& text = theme::AddText(object, "Name", "", kSize, kInkByDay, TextAnchor::MiddleCenter);
  text.SetTakesHits(false);
  text.object().Add<ui::TextOutline>();
  label.text_ = text;
}

void PlaceName::Initialize(const tiles::Place& place) {
  place_ = place;
  side_ = IsTown(place) ? 1 : 0;
  isShown_ = false;
  toPainted = std::numeric_limits<float>::infinity();
  group_->SetAlpha(0);
  text_->SetText(place.name);
  const float width = 2 * std::ceil(text_->preferredWidth() / 2 + 1);  // even, so the ends are at whole units
  text_->rect().SetSize({width, kHeight});
  RectOf(object()).SetSizeDelta({width + std::abs(side_) * kBesideDot, kHeight});
}

void PlaceName::SetColours(const glm::vec4& letters, const glm::vec4& rim) {
  text_->SetColour(letters);
  dot_->SetColour(letters);
  text_->object().Get<ui::TextOutline>()->SetColour(rim);
}

void PlaceName::SetDot(bool shown) { dot_->object().SetActive(shown); }

LabelBox PlaceName::BoxAt(glm::vec2 position) const {
  LabelBox box{position, FindRect(object())->size(), 0, isShown_};
  const glm::vec2 aside(side_ * box.size.x / 2, 0);
  box.centre += aside;
  if (side_ != 0) box.other = position - aside;
  return box;
}

void PlaceName::Show(const LabelBox& box, glm::vec2 position) {
  const float side = side_ == 0 ? 0 : box.centre.x < position.x ? -1 : 1;
  const bool isTurning = side != side_ && !isGone();
  isShown_ = box.shown && !isTurning;
  if (!isTurning) side_ = side;
  const float half = box.size.x / 2;
  text_->rect().SetAnchoredPosition({side_ * kBesideDot / 2, 0});
  dot_->rect().SetAnchoredPosition({-side_ * half, 0});
  // The label's middle. It is rounded to whole units, because otherwise the letters would tremble while the
  // map moves.
  const glm::vec2 centre = isTurning ? position + glm::vec2(side_ * half, 0) : box.centre;
  FindRect(object())->SetAnchoredPosition(glm::round(centre));
}

void PlaceName::Vanish() {
  isShown_ = false;
  group_->SetAlpha(0);
}

bool PlaceName::isGone() const { return group_->alpha() == 0; }

void PlaceName::OnLateUpdate() {
  const float target = isShown_ ? 1 : 0, step = Engine::Current().clock().delta / kFadeSeconds;
  group_->SetAlpha(std::clamp(target, group_->alpha() - step, group_->alpha() + step));
}

// The view in the current frame, in units of the canvas.
struct PlaceNames::View {
  const MapManager& map;
  const Camera& camera;
  float unit, mapScale;
  glm::vec2 size;

  glm::vec3 At(const glm::vec3& world) const {
    const glm::vec3 at = camera.WorldToScreen(world);
    return {glm::vec2(at) / unit, at.z};
  }
  glm::vec3 At(const GeoPoint& place) const { return At(map.PlaceOf(place)); }
  bool Has(const glm::vec3& at, float share = 1) const {
    const glm::vec2 fromMiddle = glm::abs(glm::vec2(at) / size * 2.f - 1.f);
    return at.z > 0 && std::max(fromMiddle.x, fromMiddle.y) < share;
  }
  bool Has(const LabelBox& box) const { return IsWhole(box, size); }
  // Returns how often the name fits onto the water around its place, for any rotation of the map.
  float RoomFor(const LabelBox& label, const tiles::Place& water) const {
    const glm::vec3 world = map.PlaceOf(water.point), seat = At(world);
    const float room = water.room * mapScale;
    float times = std::numeric_limits<float>::infinity();
    for (const glm::vec3& way : {glm::vec3(room, 0, 0), glm::vec3(0, 0, room / 4)}) {
      const glm::vec2 side = At(world + way) - seat;
      times = std::min(times, 2 * glm::dot(side, side) / glm::dot(glm::abs(side), label.size));
    }
    return times;
  }
};

void PlaceNames::OnStart() {
  LabelManager::OnStart();
  MapManager& map = *map_.tiles;
  map.onBlockTile.Add(*this, [this](const tiles::TileData& tile, const glm::ivec3& coord) {
    std::vector<tiles::Place> places;
    std::ranges::copy_if(tile.places, std::back_inserter(places),
                         [](const tiles::Place& place) { return place.type_id >= kWater; });
    if (!places.empty()) tiles_[coord] = std::move(places);
  });
  map.onBlockTileDestroyed.Add(*this, [this](const glm::ivec3& coord) { tiles_.erase(coord); });
}

PlaceName& PlaceNames::Want(const tiles::Place& place) {
  PlaceName& label = CreateIfNotExist(place.id).block;
  const std::uint64_t now = Engine::Current().clock().frame;
  if (label.place().id != place.id) label.Initialize(place);
  if (IsTown(place) && label.frame + kFramesApart < now) MeasurePainted(label);
  label.frame = now;
  return label;
}

void PlaceNames::MeasurePainted(PlaceName& town) const {
  town.toPainted = std::numeric_limits<float>::infinity();
  game_.work.blockPaints().ForEachPlace([&](const state::BlockPaints::Place& place) {
    const glm::vec3 way = tiles::Convert::CalculateWorldPosition(town.place().point, place.at);
    town.toPainted = std::min(town.toPainted, glm::length(way));
  });
}

void PlaceNames::WantTowns(const View& view) {
  // The map levels from which cities, all large towns and finally all towns have names.
  constexpr float kCitiesFrom = 5.8f, kLargeFrom = 7, kAllFrom = 8.2f;
  constexpr int kOverCountry = 10, kOverCities = 33;  // large towns with names: far out, and from kCitiesFrom
  const float zoom = view.map.displayMapLevel();
  const int end = zoom > kAllFrom      ? kSmallTown + 1
                  : zoom > kLargeFrom  ? kSmallTown
                  : zoom > kCitiesFrom ? kLargestTown + kOverCities
                                       : kLargestTown + kOverCountry;
  for (const auto& [coord, places] : tiles_) {
    for (const tiles::Place& place : places) {
      if (IsTown(place) && place.type_id < end && view.Has(view.At(place.point))) Want(place);
    }
  }
}

void PlaceNames::WantQuarters(const View& view) {
  constexpr float kFrom = 11.8f;  // map level from which quarters have names
  if (map_.regions[1] == nullptr || view.map.displayMapLevel() < kFrom) return;
  map_.regions[1]->parts().ForEachQuarter([&](const tiles::TileBlock& quarter, float share) {
    if (!view.Has(view.At(quarter.representative_point))) return;
    Want({quarter.block_id, kQuarter, quarter.name, quarter.representative_point}).toPainted =
        share > 0 ? 0 : std::numeric_limits<float>::infinity();
  });
}

// Chooses the places for the names of lakes and seas. A name stays where it is while there is room. Otherwise
// it moves to another place, preferably one near the middle with much room.
void PlaceNames::WantWater(const View& view) {
  constexpr float kInside = .85f, kGap = 14, kMuch = 4;
  std::vector<LabelBox> taken =
      map_.takenPlaces->Before(TakenPlaces::NamesOfPlaces, view.unit, TakenPlaces::Controls);
  std::ranges::copy_if(boxes_, std::back_inserter(taken), &LabelBox::shown);
  const auto isFree = [&](const LabelBox& box) {
    return std::ranges::none_of(taken, [&](const LabelBox& other) {
      return glm::all(
          glm::lessThan(glm::abs(box.centre - other.centre), (box.size + other.size) / 2.f + kGap));
    });
  };
  std::map<PlaceName*, std::pair<float, const tiles::Place*>> best;
  for (const auto& [coord, places] : tiles_) {
    for (const tiles::Place& place : places) {
      if (place.type_id != kWater) continue;
      const glm::vec3 at = view.At(place.point);
      if (!view.Has(at, kInside)) continue;
      PlaceName& label = Want(place);
      if (!label.isGone()) continue;
      const LabelBox box = label.BoxAt(at);
      const float room = view.RoomFor(box, place);
      if (room < 1 || !view.Has(box)) continue;
      const float far = glm::distance(glm::vec2(at), view.size / 2.f) / std::pow(std::min(room, kMuch), 2.f);
      const auto known = best.find(&label);
      if ((known == best.end() || far < known->second.first) && isFree(box)) best[&label] = {far, &place};
    }
  }
  for (const auto& [label, place] : best) label->MoveTo(*place.second);
}

void PlaceNames::Colour() {
  const float night = map_.environment ? map_.environment->lamps() : 0;
  const auto mix = [&](const engine::Colour& day, const engine::Colour& dark, float alpha = 1) {
    return glm::mix(day, dark, night) * glm::vec4(1, 1, 1, alpha);
  };
  constexpr float kQuiet = .85f, kFaint = .4f;
  live().ForEach([&](const std::string&, PlaceName& label) {
    const int type = label.place().type_id;
    if (type == kWater) {
      label.SetColours(mix(kWaterByDay, kWaterByNight), mix(kRimByDay, kRimByNight, kFaint));
    } else {
      label.SetColours(mix(kInkByDay, kInkByNight, type == kSmallTown ? kQuiet : 1),
                       mix(kRimByDay, kRimByNight));
    }
  });
}

void PlaceNames::OnLateUpdate() {
  using enum ZoomLevelObserver::VisualLevel;
  if (map_.tiles == nullptr || map_.mainCamera == nullptr) return;
  const float unit = object().Get<Canvas>()->scaleFactor();
  const View view{*map_.tiles, map_.mainCamera->cacheCamera(), unit, map_.rig->target().mapScale(),
                  glm::vec2(Screen::size()) / unit};
  const bool isTurn = Engine::Current().clock().frame % kFramesApart == 0;
  if (isTurn && !game_.save.account.playerId.empty()) {
    const auto level = map_.levels->visualLevel();
    if (level == Prefectures || level == Countries) WantTowns(view);
    if (level == Municipalities) WantQuarters(view);
    if (level != BlocksObject3d) WantWater(view);  // on the street, seas would have their names in the sky
  }
  Colour();
  Arrange(view);
}

void PlaceNames::Arrange(const View& view) {
  const std::uint64_t now = Engine::Current().clock().frame;
  const state::BlockPaints& paints = game_.work.blockPaints();
  const bool isPaintedAnew = std::exchange(measured_, paints.insideVersion()) != paints.insideVersion();
  constexpr float kMark = 9;  // distance from the middle of a mark at which a dot fits
  const float mark =
      kMark / view.size.y * GroundSeenFrom(-map_.rig->zoom().amountZ(), view.size.x / view.size.y).y;
  std::vector<glm::vec2> marks;  // marks of painted places in the view of the whole country
  if (map_.levels->visualLevel() == ZoomLevelObserver::VisualLevel::Countries)
    paints.ForEachPlace([&](const auto& place) { marks.emplace_back(view.At(place.at)); });
  const std::vector<LabelBox> heads = map_.takenPlaces->Before(TakenPlaces::NamesOfThings, view.unit);
  std::optional<std::size_t> hidden;  // the largest town under or close to the player's head
  std::vector<std::string> gone;
  const bool hasQuarters = map_.levels->visualLevel() == ZoomLevelObserver::VisualLevel::Municipalities;
  const bool isWalkShown = map_.walkPicture && map_.walkPicture->shown() > 0;
  boxes_.clear();
  labels_.clear();
  positions_.clear();
  live().ForEach([&](const std::string& id, PlaceName& label) {
    const tiles::Place& place = label.place();
    if (place.type_id == kQuarter && !hasQuarters) {  // while the map shrinks, they would fade in a heap
      label.Vanish();
      gone.push_back(id);
      return;
    }
    const glm::vec2 at(view.At(place.point));
    LabelBox box = label.BoxAt(at);
    const auto isOpen = [&](glm::vec2 centre) {
      return view.Has(LabelBox{centre, box.size}) && std::ranges::none_of(marks, [&](glm::vec2 painted) {
               return glm::distance(painted, at) > kMark &&
                      glm::all(glm::lessThan(glm::abs(painted - centre), box.size / 2.f + kMark / 2));
             });
    };
    if (box.other && !isOpen(box.centre)) std::swap(box.centre, *box.other);
    if (box.other && !isOpen(*box.other)) box.other.reset();
    const bool isWanted = label.frame + kFramesApart > now, isWater = place.type_id == kWater;
    if (!isWanted || !isOpen(box.centre) || (isWater && view.RoomFor(box, place) < 1)) {
      box.shown = false;
      label.Show(box, at);
      if (!isWanted && label.isGone()) gone.push_back(id);
      return;
    }
    if (IsTown(place)) {
      if (isPaintedAnew) MeasurePainted(label);
      constexpr glm::vec2 kClose(0, 2 * kHeight);
      const bool isUnderHead = std::ranges::any_of(heads, [&](const LabelBox& head) {
        return glm::all(glm::lessThan(glm::abs(at - head.centre), (head.size + kClose) / 2.f));
      });
      if (isUnderHead && (!hidden || labels_[*hidden]->place().type_id > place.type_id))
        hidden = boxes_.size();
    }
    label.SetDot(IsTown(place) && label.toPainted > mark);
    // A town counts as painted if a painted place is this close, in units of the world.
    constexpr float kBeside = 20'000, kBesideSmall = 5'000;
    // Ranks of labels: kApart between two sizes of towns, kPainted for painted places.
    constexpr float kApart = 20, kPainted = 1e5f;
    const bool isPainted = label.toPainted < (place.type_id == kSmallTown ? kBesideSmall : kBeside);
    const int type = isWater ? kSmallTown - 1 : place.type_id;
    if (IsTown(place)) box.place = at;
    if (place.type_id == kQuarter && isWalkShown) box.reach = {box.size.x / 2, 2 * kHeight};
    box.rank = (isPainted ? kPainted : 0) - kApart * static_cast<float>(type);
    boxes_.push_back(box);
    labels_.push_back(&label);
    positions_.push_back(at);
  });
  for (const std::string& id : gone) Release(id);
  constexpr float kHead = 70;  // the name of a town under the player's head may stand on any side of it
  const LabelBox own = hidden ? boxes_[*hidden] : LabelBox{};
  if (hidden) boxes_[*hidden].reach = {own.size.x / 2 + kHead, kHead};
  map_.takenPlaces->Arrange(TakenPlaces::NamesOfPlaces, boxes_, view.unit);
  for (std::size_t i = 0; i < boxes_.size(); ++i) labels_[i]->Show(boxes_[i], positions_[i]);
  if (hidden && boxes_[*hidden].centre != own.centre && boxes_[*hidden].centre != own.other)
    labels_[*hidden]->SetDot(false);
}

}  // namespace field
