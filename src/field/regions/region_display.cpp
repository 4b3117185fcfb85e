// The part of RegionBlockManager for the look of the regions in each frame: places, colours and labels.

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/render/frustum.h"
#include "engine/render/screen.h"
#include "field/camera/camera_controller.h"
#include "field/environment/environment.h"
#include "field/labels/paint_percent_manager.h"
#include "field/loading/map_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/meshes/map_utilities.h"
#include "field/regions/quarter_look.h"
#include "field/regions/region_block_manager.h"
#include "field/regions/walk_picture.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "field/world/seen_ground.h"
#include "field/world/world_ground.h"
#include "state/game/game.h"
#include "state/game/session/block_paint.h"

namespace field {

namespace {

constexpr float kStreetLevels = .5f;  // zoom levels over which the streets between quarters fade in
constexpr float kOverBlocks = .3f;    // opacity of sections over their blocks, which stay visible
// The part of the picture in which labels of large regions are placed, as shares of its size. It leaves out
// the buttons and texts at the edges.
constexpr glm::vec2 kLabelsFrom(.17f, .25f), kLabelsTo(.67f, .75f);
// The place of the country's label, in the sea beside the land, whenever that is in the picture.
constexpr engine::GeoPoint kOpenSea{40, 134.2};

}  // namespace

bool RegionBlockManager::isShown() const { return map_.levels->visualLevel() == kind_.shownAt; }
// Returns how far the colours of towns step back behind those of the blocks on them.
float RegionBlockManager::quiet() const {
  return kind_.hasStreets && map_.walkPicture ? map_.walkPicture->shown() : 0;
}
float RegionBlockManager::night() const { return map_.environment ? map_.environment->lamps() : 0; }

RegionBlockManager* RegionBlockManager::Neighbour(int coarser) const {
  const std::size_t at = kind_.level - kRegionKinds[0].level + coarser;
  return at < map_.regions.size() ? map_.regions[at].get() : nullptr;
}

// Returns the opacity of painted parts over coarser layers: 1, until the layer of the whole country replaces
// them.
float RegionBlockManager::seenFromAfar() const {
  if (!kind_.hasStreets || map_.levels->visualLevel() <= kind_.shownAt) return 0;
  return map_.regions.back() ? 1 - map_.regions.back()->fade() : 1;
}

void RegionBlockManager::OnLateUpdate() {
  UpdateBlockPercents();
  UpdateFade();
  if (seenFromAfar() > 0) ShowFromAfar();
  const bool wasDrawn = std::exchange(isDrawn_, isVisible_);
  if (!isDrawn_ && !wasDrawn) return;
  UpdatePlaces();
  if (isShown()) FindPlayer();
  UpdateRenderer();
  CoverDrawnMap();
}

bool RegionBlockManager::isNext() const {
  return static_cast<int>(map_.levels->visualLevel()) + 1 == static_cast<int>(kind_.shownAt);
}

// Returns the opacity of this layer. While the player zooms out, it fades in over the finer layer, and
// finally covers it. Sections never cover their blocks, which stay visible.
float RegionBlockManager::fade() const {
  const float left = (map_.tiles->displayMapLevel() - kind_.showsFrom) / kind_.fadeLevels;
  const float most = kind_.drawsEdgesEarlier ? kOverBlocks : 1;
  return isShown() || isNext() ? most * std::clamp(1 - left, 0.f, 1.f) : 0;
}

void RegionBlockManager::UpdateFade() {
  const float fade = this->fade();
  isVisible_ = fade > 0 || (kind_.drawsEdgesEarlier && isNext());
  const RegionBlockManager* coarser = Neighbour(1);
  const float uncovered = coarser != nullptr ? 1 - coarser->fade() : 1;
  materials_.SetFade(fade, uncovered * (kind_.drawsEdgesEarlier ? 1 : fade), std::max(fade, seenFromAfar()));
  materials_.SetQuiet(quiet());
  const auto* rig = map_.rig.get();
  if (kind_.linesUntil == 0 || rig == nullptr) return;
  const float streets = (map_.tiles->displayMapLevel() - kind_.linesUntil) / kStreetLevels;
  constexpr float kFaint = .1f;  // a layer that is hardly visible yet needs no streets
  materials_.SetStreets(hasPlayer() && fade > kFaint ? std::clamp(streets, 0.f, 1.f) : 0,
                        rig->target().pixel() * rig->target().mapScale());
}

void RegionBlockManager::UpdatePlaces() {
  const auto* map = map_.tiles.get();
  const float scale = map->scaling().total;
  for (Tile& tile : tiles_) {
    const glm::vec2 centre = map->RectOf(tile.coord).centre();
    tile.parent->SetPosition({centre.x, 0, centre.y});
    tile.parent->SetLocalScale(glm::vec3(scale));
  }
}

// Hides the parts of the drawn map that are under opaque regions: land in any case, and everything if regions
// fill the whole picture.
void RegionBlockManager::CoverDrawnMap() const {
  auto* drawnMap = map_.drawnMap.get();
  if (drawnMap == nullptr || fade() < 1) return;
  const auto isSolid = [](const auto& piece) { return piece.second->isSolid(); };
  for (const Tile& tile : tiles_) {
    if (!tile.pieces.empty() && std::ranges::all_of(tile.pieces, isSolid)) drawnMap->CoverLand(tile.coord);
  }
  const engine::Camera* camera = engine::Camera::Main();
  constexpr float kSeaFrom = 7;  // map level; farther out, some sea is always in the picture
  if (camera == nullptr || map_.tiles->displayMapLevel() < kSeaFrom) return;
  SeenGround seen(*camera);
  for (const Tile& tile : tiles_) {
    for (const auto& [id, piece] : tile.pieces) piece->Cover(seen);
  }
  if (seen.isCovered()) drawnMap->Hide();
}

void RegionBlockManager::UpdateLight() {
  const MapManager& map = *map_.tiles;
  if (kind_.relief > 0) {
    constexpr float kByDay = .45f, kByNight = .7f;
    constexpr float kFrom = 9.5f;  // map level; closer in, mountains would be a few blurred pixels
    const float strength = kind_.relief * std::clamp(kFrom - map.displayMapLevel(), 0.f, 1.f);
    materials_.SetRelief(map.PlaceOf(RegionMaterials::kRelief.southWest),
                         map.PlaceOf(RegionMaterials::kRelief.northEast),
                         strength * glm::mix(kByDay, kByNight, night()));
  }
  // The map levels at which the lights of towns appear, and at which they are fully bright.
  constexpr float kLightsFrom = 7.2f, kAllLights = 6;
  const float lights = (kLightsFrom - map.displayMapLevel()) / (kLightsFrom - kAllLights);
  materials_.SetLights(night() * std::clamp(lights, 0.f, 1.f));
}

// Returns the share for the colour of a region. A country or a prefecture with less than one percent stays
// unpainted, because its painted parts are visible.
float RegionBlockManager::ShareOf(const state::BlockPaints::Paint& paint) const {
  const bool partsTell = kind_.hasParts && !kind_.hasStreets;
  const int percent = paint.percent.value_or(0);
  return percent == 0 && paint.isBegun && !partsTell ? kLeastShare : percent * .01f;
}

glm::vec4 RegionBlockManager::GroundOf(const state::BlockPaints::Paint& paint) const {
  const auto colourBy = [&](const MapColorSetting& light) {
    return MapUtilities::CalcAreaColor(light, ShareOf(paint), paint.percent.has_value());
  };
  const glm::vec4 ground = glm::mix(colourBy(kind_.colours.day), colourBy(kind_.colours.night), night());
  const auto land = [](const MapColorSetting& colours) { return colours.percentAreas[0].groundColor; };
  return glm::mix(ground, glm::mix(land(kind_.colours.day), land(kind_.colours.night), night()), quiet());
}

void RegionBlockManager::UpdateRenderer() {
  UpdateLight();
  const bool hasEdges = isVisible_ && hasPlayer();  // on the title, a new player sees only land and sea
  const glm::vec4 edge = glm::mix(kind_.colours.day.edgeColor, kind_.colours.night.edgeColor, night());
  const bool isQuarter = kind_.level == state::BlockPaints::kSection;
  const engine::Camera* camera = engine::Camera::Main();
  std::optional<engine::Frustum> picture;
  if (camera != nullptr) picture.emplace(camera->projection() * camera->viewMatrix());
  for (auto& [id, region] : regions_) {
    const auto* known = game_.work.blockPaints().Find(kind_.level, id);
    const int percent = known != nullptr ? known->percent.value_or(0) : 0;
    const bool isBegun = percent > 0 || (known != nullptr && known->isBegun);
    glm::vec4 ground(0), border = edge;
    if (isQuarter && known != nullptr && known->percent) {
      const QuarterLook look = LookOfQuarter(id, ShareOf(*known), night());
      ground = look.ground;
      border = look.streets;
    } else if (known != nullptr) {
      ground = GroundOf(*known);
    }
    bool seen = false;
    for (RegionPiece* piece : region.pieces) {
      piece->SetVisible(fade() > 0, hasEdges);
      piece->SetColours(ground, border);
      seen = seen || (picture && piece->IsIn(*picture));
    }
    if (kind_.hasParts && seen && fade() > 0 && known != nullptr) parts_.Show(id, ground, known->inside);
    UpdateLabel(id, region, seen && isShown(), percent, isBegun);
  }
}

// Shows the painted parts over the coarser layers, in the whole country.
void RegionBlockManager::ShowFromAfar() {
  UpdateLight();
  game_.work.blockPaints().ForEach(kind_.level, [&](const std::string& id, const auto& paint) {
    if (!paint.inside.parts.empty()) parts_.Show(id, GroundOf(paint), paint.inside);
  });
}

// ---- Labels

void RegionBlockManager::UpdateLabel(const std::string& id, Region& region, bool seen, int percent,
                                     bool isBegun) {
  auto* labels = map_.regionNames.get();
  if (labels == nullptr) return;
  if (isBegun && !std::exchange(region.isBegun, true)) SetOpen(id, region, true);
  if (!seen || !hasPlayer()) return HideLabel(id, region);
  if (!std::exchange(region.visible, true)) {
    const auto onOpen = [this, id](bool open) { OnOpened(id, open); };
    labels->Get(id, region.name, region.location, region.open,
                kind_.opensOnVisit ? onOpen : PaintPercentManager::OnOpen(), kind_.shownAt);
  }
  labels->SetPercent(id, percent, isBegun);
  labels->SetLocation(id, LabelPlace(region));
}

// Returns the location for the label of a region. If the usual place is out of sight, finds the visible part
// of the region that is nearest to it. The label then stays there on the screen while the map moves below it.
engine::GeoPoint RegionBlockManager::LabelPlace(Region& region) const {
  constexpr int kRows = 5, kFramesApart = 15;
  const auto* map = map_.tiles.get();
  const engine::Camera* camera = engine::Camera::Main();
  if (camera == nullptr) return region.location;
  const glm::vec2 size = engine::Screen::size();
  const auto seatOf = [&](const engine::GeoPoint& place) {
    return glm::vec2(camera->WorldToScreen(map->PlaceOf(place))) / size;
  };
  if (kind_.shownAt == ZoomLevelObserver::VisualLevel::Countries) {
    const glm::vec2 sea = seatOf(kOpenSea);
    if (sea == glm::clamp(sea, kLabelsFrom, kLabelsTo)) return kOpenSea;
  }
  const glm::vec2 at = seatOf(region.location);
  const glm::vec2 within = glm::clamp(at, kLabelsFrom, kLabelsTo);
  if (at == within) {
    region.seat.reset();
    return region.location;
  }
  const auto groundAt = [&](glm::vec2 seat) {
    const auto ground = WorldGround::GetWorldPosition(seat * size);
    const bool isIts = ground && std::ranges::any_of(region.pieces, [&](const RegionPiece* piece) {
                         return piece->ContainsPlace(*ground);
                       });
    return isIts ? ground : std::nullopt;
  };
  if (region.seat) {
    if (const auto ground = groundAt(*region.seat)) return map->LocationAt(*ground);
    region.seat.reset();
  }
  const std::uint64_t frame = engine::Engine::Current().clock().frame;
  if (frame < region.nextSearch) return region.location;
  region.nextSearch = frame + kFramesApart;
  std::vector<glm::vec2> seats{within};
  for (int i = 0; i < kRows * kRows; ++i)
    seats.push_back(glm::mix(kLabelsFrom, kLabelsTo, glm::vec2(i % kRows, i / kRows) / float{kRows - 1}));
  std::ranges::sort(seats, {}, [&](glm::vec2 seat) { return glm::distance(seat, within); });
  for (const glm::vec2& seat : seats) {
    const auto ground = groundAt(seat);
    if (!ground) continue;
    region.seat = seat;
    return map->LocationAt(*ground);
  }
  return region.location;
}

void RegionBlockManager::HideLabel(const std::string& id, Region& region) {
  if (!std::exchange(region.visible, false)) return;
  if (map_.regionNames) map_.regionNames->Release(id);
}

void RegionBlockManager::SetOpen(const std::string& id, Region& region, bool open) {
  region.open = open;
  if (map_.regionNames) map_.regionNames->SetOpen(id, open);
}

// Opens the label of the region that the player is in, and gives it priority over all others.
void RegionBlockManager::FindPlayer() {
  const auto player = map_.centre->playerLocation();
  auto* labels = map_.regionNames.get();
  if (!player || labels == nullptr) return;
  const auto region = regions_.find(RegionAt(map_.tiles->PlaceOf(*player)));
  if (region == regions_.end()) return;
  labels->SetFirst(region->first);
  if (!region->second.open) SetOpen(region->first, region->second, true);
}

// Opens or closes a label that was tapped. Labels of untouched regions are normally closed, and only the last
// one that the player has opened stays open.
void RegionBlockManager::OnOpened(const std::string& id, bool open) {
  if (open) inAreaId_ = id;
  for (auto& [other, region] : regions_) {
    if (other == id) {
      SetOpen(other, region, open);
    } else if (open && !region.isBegun) {
      SetOpen(other, region, false);
    }
  }
}

}  // namespace field
