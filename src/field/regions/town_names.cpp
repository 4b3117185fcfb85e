#include "field/regions/town_names.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <limits>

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

constexpr float kSize = 17, kHeight = 20, kDot = 6, kGap = 7;
constexpr float kFadeSeconds = .15f;

const Colour kInkByDay = theme::Rgb(0x3A3F36), kInkByNight = theme::Rgb(0xF1F3FF);
const Colour kRimByDay = theme::Rgb(0xFFFDF5, .85f), kRimByNight = theme::Rgb(0x151D40, .85f);

}  // namespace

void TownName::Build(Object& object) {
  TownName& label = object.Add<TownName>();
  RectOf(object).SetAnchors({0, 0});
  RectOf(object).SetPivot({0, .5f});
  label.group_ = object.Add<CanvasGroup>();
  label.group_->SetTakesHits(false);
  Image& dot = theme::AddArea(object, "Dot", {kDot, kDot}, kInkByDay, kDot / 2);
  dot.SetTakesHits(false);
  dot.rect().Place({0, .5f}, {0, 0}, {kDot, kDot});
  label.dot_ = dot;
  Text& text = theme::AddText(object, "Name", "", kSize, kInkByDay, TextAnchor::MiddleLeft);
  text.SetTakesHits(false);
  text.rect().SetPivot({0, .5f});
  text.object().Add<ui::TextOutline>();
  label.text_ = text;
}

void TownName::Initialize(const tiles::Place& town) {
  town_ = town;
  isShown_ = false;
  group_->SetAlpha(0);
  text_->SetText(town.name);
  const float width = text_->preferredWidth() + 2;
  text_->rect().Place({0, .5f}, {kDot / 2 + kGap, 0}, {width, kHeight});
  RectOf(object()).SetSizeDelta({kDot / 2 + kGap + width, kHeight});
}

void TownName::SetColours(const glm::vec4& letters, const glm::vec4& rim) {
  text_->SetColour(letters);
  dot_->SetColour(letters);
  text_->object().Get<ui::TextOutline>()->SetColour(rim);
}

void TownName::SetDot(bool shown) { dot_->object().SetActive(shown); }

LabelBox TownName::BoxAt(glm::vec2 position) const {
  const glm::vec2 size = FindRect(object())->size();
  return {position + glm::vec2(size.x / 2, 0), size, 0, isShown_};
}

// On whole units, or its letters would tremble while the map moves.
void TownName::SetPosition(glm::vec2 position) {
  FindRect(object())->SetAnchoredPosition(glm::round(position));
}

void TownName::OnLateUpdate() {
  const float target = isShown_ ? 1 : 0, step = Engine::Current().clock().delta / kFadeSeconds;
  group_->SetAlpha(std::clamp(target, group_->alpha() - step, group_->alpha() + step));
}

void TownNames::OnStart() {
  LabelManager::OnStart();
  MapManager& map = *map_.tiles;
  const auto isTown = [](const tiles::Place& place) { return place.type_id >= kLargestTown; };
  map.onBlockTile.Add(*this, [=, this](const tiles::TileData& tile, const glm::ivec3& coord) {
    for (const tiles::Place& place : tile.places) {
      if (!isTown(place)) continue;
      tiles_[coord].push_back(place.id);
      if (towns_[place.id]++ == 0) CreateIfNotExist(place.id).block.Initialize(place);
      measured_ = -1;
    }
  });
  map.onBlockTileDestroyed.Add(*this, [this](const glm::ivec3& coord) {
    const auto tile = tiles_.find(coord);
    if (tile == tiles_.end()) return;
    for (const std::string& id : tile->second) {
      if (--towns_[id] == 0) Release(id);
    }
    tiles_.erase(tile);
  });
}

void TownNames::MeasurePainted() {
  const state::BlockPaints& paints = game_.work.blockPaints();
  if (std::exchange(measured_, paints.insideVersion()) == paints.insideVersion()) return;
  live().ForEach([&](const std::string&, TownName& label) {
    if (label.town().type_id == kQuarter) return;
    label.toPainted = std::numeric_limits<float>::infinity();
    paints.ForEachPlace([&](const state::BlockPaints::Place& place) {
      const glm::vec3 way = tiles::Convert::CalculateWorldPosition(label.town().point, place.at);
      label.toPainted = std::min(label.toPainted, glm::length(way));
    });
  });
}

// There are thousands of them: those in the picture have labels.
void TownNames::FollowQuarters(bool shown) {
  std::set<std::string> gone = std::exchange(quarters_, {});
  if (shown) {
    const glm::vec2 screen = Screen::size();
    map_.regions[1]->parts().ForEachQuarter([&](const tiles::TileBlock& quarter, float share) {
      const glm::vec3 at =
          map_.mainCamera->cacheCamera().WorldToScreen(map_.tiles->PlaceOf(quarter.representative_point));
      if (glm::vec2(at) != glm::clamp(glm::vec2(at), glm::vec2(0), screen)) return;
      TownName& label = CreateIfNotExist(quarter.block_id).block;
      if (gone.erase(quarter.block_id) == 0)
        label.Initialize({quarter.block_id, kQuarter, quarter.name, quarter.representative_point});
      label.toPainted = share > 0 ? 0 : std::numeric_limits<float>::infinity();
      quarters_.insert(quarter.block_id);
    });
  }
  for (const std::string& id : gone) Release(id);
}

void TownNames::OnLateUpdate() {
  using enum ZoomLevelObserver::VisualLevel;
  constexpr float kCitiesFrom = 5.8f, kTownsFrom = 7, kQuartersFrom = 11.8f;  // map levels
  constexpr int kOverCountry = 10, kOverCities = 33, kAll = 1000;             // so many of the largest towns
  const auto* map = map_.tiles.get();
  const auto* camera = map_.mainCamera.get();
  if (map == nullptr || camera == nullptr) return;
  const auto level = map_.levels->visualLevel();
  const float zoom = map->displayMapLevel();
  const bool hasPlayer = !game_.save.account.playerId.empty();
  const bool isFar = hasPlayer && (level == Prefectures || level == Countries);
  const bool isOverTown = hasPlayer && level == Municipalities;
  const bool isOverQuarters = isOverTown && zoom > kQuartersFrom;
  const int end = kLargestTown + (zoom > kTownsFrom ? kAll : zoom > kCitiesFrom ? kOverCities : kOverCountry);
  constexpr float kFading = .2f;  // map levels
  if (map_.regions[1]) FollowQuarters(isOverTown && zoom > kQuartersFrom - kFading);
  const float unit = object().Get<Canvas>()->scaleFactor();
  const glm::vec2 screen = glm::vec2(Screen::size()) / unit;
  const float night = map_.environment ? map_.environment->lamps() : 0;
  const glm::vec4 letters = glm::mix(kInkByDay, kInkByNight, night),
                  rim = glm::mix(kRimByDay, kRimByNight, night);
  if (isFar) MeasurePainted();
  constexpr float kMark = 9;  // so far from the middle of a mark there is room for a dot
  const float mark = kMark / screen.y * GroundSeenFrom(-map_.rig->zoom().amountZ(), screen.x / screen.y).y;
  const std::vector<LabelBox> heads = map_.takenPlaces->Before(TakenPlaces::NamesOfThings, unit);
  std::optional<std::size_t> hidden;  // the largest town whose dot lies under the player's head
  boxes_.clear();
  labels_.clear();
  live().ForEach([&](const std::string&, TownName& label) {
    const int type = label.town().type_id;
    const bool isQuarter = type == kQuarter;
    if (isQuarter ? !isOverQuarters : !isFar || type >= end) return label.SetShown(false);
    const glm::vec3 at = camera->cacheCamera().WorldToScreen(map->PlaceOf(label.town().point));
    glm::vec2 dot = glm::vec2(at) / unit;
    if (isQuarter) dot.x -= label.BoxAt(dot).size.x / 2;
    LabelBox box = label.BoxAt(dot);
    const glm::vec2 half = box.size / 2.f;
    const bool isWhole = at.z > 0 && glm::all(glm::greaterThan(box.centre - half, glm::vec2(0))) &&
                         glm::all(glm::lessThan(box.centre + half, screen));
    label.SetPosition(dot);
    label.SetColours(letters, rim);
    label.SetDot(!isQuarter && label.toPainted > mark);
    if (!isWhole) return label.SetShown(false);
    constexpr float kBeside = 20'000;              // units of the world
    constexpr float kApart = 20, kPainted = 1e5f;  // ranks
    box.rank = (label.toPainted < kBeside ? kPainted : 0) - kApart * static_cast<float>(type);
    const bool isUnderHead = !isQuarter && std::ranges::any_of(heads, [&](const LabelBox& head) {
      return glm::all(glm::lessThan(glm::abs(dot - head.centre), head.size / 2.f));
    });
    if (isUnderHead && (!hidden || boxes_[*hidden].rank < box.rank)) hidden = boxes_.size();
    boxes_.push_back(box);
    labels_.push_back(&label);
  });
  if (!isFar && !isOverQuarters) return;  // nearer, the names of places are those on the ground
  constexpr float kBesideHead = 62;       // units: over the head, and the gap that a new label keeps
  if (hidden) boxes_[*hidden].reach.x = kBesideHead;
  map_.takenPlaces->Arrange(TakenPlaces::NamesOfPlaces, boxes_, unit);
  for (std::size_t i = 0; i < boxes_.size(); ++i) labels_[i]->SetShown(boxes_[i].shown);
  if (!hidden || !boxes_[*hidden].shown) return;
  const LabelBox& beside = boxes_[*hidden];
  labels_[*hidden]->SetPosition(beside.centre - glm::vec2(beside.size.x / 2, 0));
  labels_[*hidden]->SetDot(false);
}

}  // namespace field
