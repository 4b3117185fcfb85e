#include "field/regions/region_block_manager.h"

#include <algorithm>

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "engine/render/draw_source.h"
#include "engine/render/screen.h"
#include "field/camera/place_of_map.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "field/world/world_ground.h"
#include "framework/objects/call.h"
#include "network/services/blocks.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "state/game/session/block_paint.h"
#include "tiles/convert.h"

namespace field {

namespace {

constexpr int kWaitingIds = 2048;
constexpr std::size_t kParkedTiles = 8;
constexpr int kCastOrder = 20;  // gets taps after city blocks and before the ground

}  // namespace

RegionBlockManager::RegionBlockManager(const Map& map, const RegionKind& kind, const state::Game& game)
    : map_(map),
      kind_(kind),
      game_(game),
      materials_(kind),
      parts_(map, kind, materials_),
      unread_(
          kWaitingIds, kind.idsInOneRequest,
          [this](const Ids& ids) {
            unread_.ProcessLock();  // one at a time, so that other requests don't wait behind many
            std::make_shared<network::services::MyBlockPercents>()->Put(
                ids, framework::WhileAlive(*this, [this](const std::vector<BlockPercent>& percents) {
                  unread_.PushResult(percents);
                  unread_.ProcessUnlock();
                }));
          },
          [this](const std::vector<BlockPercent>& percents) { OnPercents(percents); }) {}

void RegionBlockManager::OnStart() {
  map_.tiles->SetBlockLayer(
      kind_.tiles, [this](const auto& tile, const glm::ivec3& coord) { Create(tile, coord); },
      [this](const glm::ivec3& coord) { Destroy(coord); });
  game_.work.blockPaints().onOutdated.Add(*this, [this] {
    Ids outdated = game_.work.blockPaints().Ids(kind_.level);
    // Regions that are still waiting for their first answer need a new one, too.
    for (const auto& [id, region] : regions_) outdated.push_back(id);
    if (!outdated.empty()) BatchFinish(outdated);
  });
  if (kind_.hasParts) {
    drawing_ = engine::AddDrawSource([this](const engine::Camera&, std::vector<engine::DrawItem>& items) {
      parts_.Draw(object().layer(), items);
    });
    // A new percentage may mean that another part of the region is painted.
    game_.work.blockPaints().onSet.Add(*this, [this](int level, const std::string& id, std::int32_t) {
      if (level != kind_.level || isReading_ || !regions_.contains(id)) return;
      parts_.Prepare(id);
      outdated_.insert(id);
    });
  }
  auto* events = engine::EventSystem::Find();
  if (events == nullptr) return;
  cast_ = events->AddFieldCast(kCastOrder, [this](glm::vec2 screen) -> std::optional<engine::Hit> {
    if (!isShown()) return std::nullopt;
    const auto ground = WorldGround::GetWorldPosition(screen);
    if (!ground || RegionAt(*ground).empty()) return std::nullopt;
    return engine::Hit{.object = object(), .worldPosition = *ground};
  });
}

void RegionBlockManager::OnDestroy() {
  cast_.reset();
  drawing_.reset();
  regions_.clear();
  tiles_.clear();
  parkedTiles_.clear();
}

// ---- Tiles

int RegionBlockManager::LimitOf(std::size_t blocks) const {
  switch (kind_.tileShareOfLimit) {
    case 0:
      return 0;
    case 1:
      return static_cast<int>(blocks);
    default:
      return static_cast<int>(blocks) / kind_.tileShareOfLimit + 1;
  }
}

void RegionBlockManager::Create(const std::shared_ptr<const tiles::TileData>& response,
                                const glm::ivec3& tileCoord) {
  if (response == nullptr || std::ranges::count(tiles_, tileCoord, &Tile::coord) > 0) return;
  const auto parked = std::ranges::find(parkedTiles_, tileCoord, &Tile::coord);
  if (parked != parkedTiles_.end()) {
    tiles_.push_back(std::move(*parked));
    parkedTiles_.erase(parked);
  } else {
    tiles_.push_back(MakeTile(response, tileCoord));
  }
  const int limit = LimitOf(response->blocks.size());
  for (const tiles::TileBlock& block : response->blocks) Register(block, limit);
  for (const auto& [id, piece] : tiles_.back().pieces) regions_[id].pieces.push_back(piece.get());
  if (kind_.opensOnVisit) BatchFinish({});  // percentages are needed even for regions out of sight
}

RegionBlockManager::Tile RegionBlockManager::MakeTile(const std::shared_ptr<const tiles::TileData>& response,
                                                      const glm::ivec3& tileCoord) {
  Tile tile{tileCoord, &engine::Object::Create("Tile", &object()), {}};
  const float width = map_.centre->grid().RectOf(tileCoord).width;
  for (const tiles::TileBlock& block : response->blocks) {
    if (std::ranges::count(tile.pieces, block.block_id, [](const auto& piece) { return piece.first; }) > 0)
      continue;  // the tile lists the region twice
    // The pointer keeps the tile's data alive for the piece, even if the tile itself is removed.
    tile.pieces.emplace_back(
        block.block_id,
        std::make_unique<RegionPiece>(map_, kind_, materials_, RegionPiece::Place{*tile.parent, width},
                                      std::shared_ptr<const tiles::TileBlock>(response, &block)));
  }
  return tile;
}

void RegionBlockManager::Register(const tiles::TileBlock& block, int limit) {
  const auto [entry, added] = regions_.try_emplace(block.block_id);
  Region& region = entry->second;
  if (region.batchLimit == 0 || (limit > 0 && limit < region.batchLimit)) region.batchLimit = limit;
  if (!added) return;
  region.name = block.name;
  region.location = block.representative_point;
  region.open = !kind_.opensOnVisit || block.block_id == inAreaId_;
  unread_.Add(block.block_id, limit);
}

void RegionBlockManager::Destroy(const glm::ivec3& tileCoord) {
  const auto tile = std::ranges::find(tiles_, tileCoord, &Tile::coord);
  if (tile == tiles_.end()) return;
  for (const auto& [id, piece] : tile->pieces) {
    piece->SetVisible(false, false);
    const auto region = regions_.find(id);
    std::erase(region->second.pieces, piece.get());
    if (!region->second.pieces.empty()) continue;
    HideLabel(id, region->second);
    regions_.erase(region);
  }
  parkedTiles_.push_back(std::move(*tile));
  tiles_.erase(tile);
  DropParkedTiles(kParkedTiles);
}

void RegionBlockManager::DropParkedTiles(std::size_t left) {
  while (parkedTiles_.size() > left) {
    engine::Object& parent = *parkedTiles_.front().parent;
    parkedTiles_.pop_front();  // the tile is removed first, because its pieces refer to the parent
    engine::Destroy(parent);
  }
}

void RegionBlockManager::OnPause(bool paused) {
  if (paused) {
    DropParkedTiles(0);
    return parts_.DropHidden();
  }
  for (const auto& [id, region] : regions_) {
    const auto* known = game_.work.blockPaints().Find(kind_.level, id);
    if (kind_.hasParts && known != nullptr && known->isBegun) parts_.Prepare(id);
  }
}

// ---- Taps

std::string RegionBlockManager::RegionAt(const glm::vec3& world) const {
  for (const Tile& tile : tiles_) {
    const glm::vec3 point = tile.parent->InverseTransformPoint(world);
    for (const auto& [id, piece] : tile.pieces) {
      if (piece->Contains(point)) return id;
    }
  }
  return {};
}

void RegionBlockManager::OnPointerClick(engine::PointerEvent& event) {
  if (!event.isPrimary()) return;
  const auto ground = WorldGround::GetWorldPosition(event.position);
  if (ground) onPointerClick.Raise(RegionAt(*ground), glm::inverse(PlaceOfMap(map_)) * glm::vec4(*ground, 1));
}

// ---- Percentages

void RegionBlockManager::BatchFinish(const Ids& ids) {
  for (const std::string& id : ids) {
    const auto region = regions_.find(id);
    unread_.Add(id, region != regions_.end() ? region->second.batchLimit : 0);
  }
  batchFinish_ = true;
  batchFinishLast_ = false;
}

void RegionBlockManager::Read(const std::string& id) {
  if (game_.work.blockPaints().Find(kind_.level, id) == nullptr) unread_.Add(id, 0);
}

bool RegionBlockManager::hasPlayer() const { return !game_.save.account.playerId.empty(); }

void RegionBlockManager::UpdateBlockPercents() {
  // Every report of a walk outdates all percentages, so they wait until somebody can see the map.
  if (!hasPlayer() || !engine::Screen::isSeen()) return;
  // Painting in the street changes the percentages with every step, so they are requested only when the
  // player zooms out.
  if (map_.levels->visualLevel() > ZoomLevelObserver::VisualLevel::BlocksObject3d) {
    for (const std::string& id : std::exchange(outdated_, {})) unread_.Add(id, 0);
  }
  unread_.Process();
  if (batchFinish_ && unread_.IsListEmpty()) {
    batchFinish_ = false;
    batchFinishLast_ = true;
  }
}

// Applies percentages. If the last unpainted blocks of a section are marked from now on, its city blocks must
// be read again. This happens once, after all outstanding answers.
void RegionBlockManager::OnPercents(const std::vector<BlockPercent>& response) {
  bool nearlyAll = false;
  state::BlockPaints& paints = game_.work.blockPaints();
  isReading_ = true;
  for (const BlockPercent& block : response) {
    if (block.percent) {
      nearlyAll |= paints.Set(kind_.level, block.blockId, *block.percent, block.painted > 0);
    } else {
      paints.SetUnknown(kind_.level, block.blockId);
    }
    if (!kind_.hasParts || !block.percent) continue;
    if (block.painted > 0) parts_.Prepare(block.blockId);
    state::BlockPaints::Inside inside{block.painted, {}, {}, 0};
    for (const auto& part : block.parts) inside.parts.push_back({part.blockId, part.share});
    for (const auto& place : block.places) inside.places.push_back({{place.lat, place.lng}, place.painted});
    if (auto* finer = Neighbour(-1); finer != nullptr && finer->kind_.hasParts) {
      for (const auto& part : inside.parts) finer->Read(part.id);
    }
    paints.SetInside(kind_.level, block.blockId, std::move(inside));
  }
  isReading_ = false;
  if (nearlyAll && !unread_.IsListEmpty()) return BatchFinish({});
  const bool last = std::exchange(batchFinishLast_, false);
  if (nearlyAll) batchFinish_ = false;
  if (!kind_.opensOnVisit || !(nearlyAll || last)) return;
  if (map_.city) map_.city->states().Refresh();
}

}  // namespace field
