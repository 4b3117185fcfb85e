#include "field/regions/region_block_manager.h"

#include <algorithm>

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "engine/render/scene_drawer.h"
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
constexpr int kCastOrder = 20;  // after city blocks, before the ground

}  // namespace

RegionBlockManager::RegionBlockManager(const Map& map, const RegionKind& kind, const state::Game& game)
    : m_Map(map),
      m_Kind(kind),
      m_Game(game),
      m_Materials(kind),
      m_Parts(map, kind, m_Materials),
      m_BlockPercentsWork(
          kWaitingIds, kind.idsInOneRequest,
          [this](const Ids& ids) {
            std::make_shared<network::services::MyBlockPercents>()->Put(
                ids, framework::WhileAlive(*this, [this](const std::vector<BlockPercent>& percents) {
                  m_BlockPercentsWork.PushResult(percents);
                }));
          },
          [this](const std::vector<BlockPercent>& percents) { OnPercents(percents); }) {}

void RegionBlockManager::OnStart() {
  m_Map.tiles->SetBlockLayer(
      m_Kind.tiles, [this](const auto& tile, const glm::ivec3& coord) { Create(tile, coord); },
      [this](const glm::ivec3& coord) { Destroy(coord); });
  m_Game.work.blockPaints().onOutdated.Add(*this, [this] {
    Ids outdated = m_Game.work.blockPaints().Ids(m_Kind.level);
    // The first answer for these may be on its way.
    for (const auto& [id, work] : m_WorkDictionary) outdated.push_back(id);
    if (!outdated.empty()) BatchFinish(outdated);
  });
  if (m_Kind.hasParts) {
    m_Drawing = engine::AddDrawSource([this](const engine::Camera&, std::vector<engine::DrawItem>& items) {
      m_Parts.Draw(object().layer(), items);
    });
    // Another region may have been painted: it is asked for when the layer is next seen.
    m_Game.work.blockPaints().onSet.Add(*this, [this](int level, const std::string& id, std::int32_t) {
      if (level == m_Kind.level && !m_IsReading && m_WorkDictionary.contains(id))
        m_BlockPercentsWork.Add(id, 0);
    });
  }
  auto* events = engine::EventSystem::Find();
  if (events == nullptr) return;
  m_Cast = events->AddFieldCast(kCastOrder, [this](glm::vec2 screen) -> std::optional<engine::Hit> {
    if (!isShown()) return std::nullopt;
    const auto ground = WorldGround::GetWorldPosition(screen);
    if (!ground || RegionAt(*ground).empty()) return std::nullopt;
    return engine::Hit{.object = object(), .worldPosition = *ground};
  });
}

void RegionBlockManager::OnDestroy() {
  m_Cast.reset();
  m_Drawing.reset();
  m_WorkDictionary.clear();
  m_Tiles.clear();
  m_ParkedTiles.clear();
}

// ---- Tiles

int RegionBlockManager::LimitOf(std::size_t blocks) const {
  switch (m_Kind.tileShareOfLimit) {
    case 0:
      return 0;
    case 1:
      return static_cast<int>(blocks);
    default:
      return static_cast<int>(blocks) / m_Kind.tileShareOfLimit + 1;
  }
}

void RegionBlockManager::Create(const std::shared_ptr<const tiles::TileData>& response,
                                const glm::ivec3& tileCoord) {
  if (response == nullptr || std::ranges::count(m_Tiles, tileCoord, &Tile::coord) > 0) return;
  const auto parked = std::ranges::find(m_ParkedTiles, tileCoord, &Tile::coord);
  if (parked != m_ParkedTiles.end()) {
    m_Tiles.push_back(std::move(*parked));
    m_ParkedTiles.erase(parked);
  } else {
    m_Tiles.push_back(MakeTile(response, tileCoord));
  }
  const int limit = LimitOf(response->blocks.size());
  for (const tiles::TileBlock& block : response->blocks) Register(block, limit);
  for (const auto& [id, piece] : m_Tiles.back().pieces) m_WorkDictionary[id].pieces.push_back(piece.get());
  if (m_Kind.opensOnVisit) BatchFinish({});  // their shares are wanted, seen or not
}

RegionBlockManager::Tile RegionBlockManager::MakeTile(const std::shared_ptr<const tiles::TileData>& response,
                                                      const glm::ivec3& tileCoord) {
  Tile tile{tileCoord, &engine::Object::Create("Tile", &object()), {}};
  const float width = m_Map.centre->grid().RectOf(tileCoord).width;
  for (const tiles::TileBlock& block : response->blocks) {
    if (std::ranges::count(tile.pieces, block.block_id, [](const auto& piece) { return piece.first; }) > 0)
      continue;  // twice in one tile
    // The piece keeps its block while the tile itself may have gone.
    tile.pieces.emplace_back(
        block.block_id,
        std::make_unique<RegionPiece>(m_Map, m_Kind, m_Materials, RegionPiece::Place{*tile.parent, width},
                                      std::shared_ptr<const tiles::TileBlock>(response, &block)));
  }
  return tile;
}

void RegionBlockManager::Register(const tiles::TileBlock& block, int limit) {
  const auto [entry, added] = m_WorkDictionary.try_emplace(block.block_id);
  Work& work = entry->second;
  if (work.blockCount == 0 || (limit > 0 && limit < work.blockCount)) work.blockCount = limit;
  if (!added) return;
  work.name = block.name;
  work.location = block.representative_point;
  work.open = !m_Kind.opensOnVisit || block.block_id == m_InAreaId;
  m_BlockPercentsWork.Add(block.block_id, limit);
}

void RegionBlockManager::Destroy(const glm::ivec3& tileCoord) {
  const auto tile = std::ranges::find(m_Tiles, tileCoord, &Tile::coord);
  if (tile == m_Tiles.end()) return;
  for (const auto& [id, piece] : tile->pieces) {
    piece->SetVisible(false, false);
    const auto work = m_WorkDictionary.find(id);
    std::erase(work->second.pieces, piece.get());
    if (!work->second.pieces.empty()) continue;
    HideLabel(id, work->second);
    m_WorkDictionary.erase(work);
  }
  m_ParkedTiles.push_back(std::move(*tile));
  m_Tiles.erase(tile);
  DropParkedTiles(kParkedTiles);
}

void RegionBlockManager::DropParkedTiles(std::size_t left) {
  while (m_ParkedTiles.size() > left) {
    engine::Object& parent = *m_ParkedTiles.front().parent;
    m_ParkedTiles.pop_front();  // the pieces first: they stand on it
    engine::Destroy(parent);
  }
}

void RegionBlockManager::OnPause(bool paused) {
  if (!paused) return;
  DropParkedTiles(0);
  m_Parts.DropHidden();
}

// ---- Taps

std::string RegionBlockManager::RegionAt(const glm::vec3& world) const {
  for (const Tile& tile : m_Tiles) {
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
  const auto work = ground ? m_WorkDictionary.find(RegionAt(*ground)) : m_WorkDictionary.end();
  if (work == m_WorkDictionary.end()) return;
  const auto centre = m_Map.centre->centerLocation();
  onPointerClick.Raise(work->first, tiles::Convert::CalculateWorldPosition(centre, work->second.location));
}

// ---- Percentages

void RegionBlockManager::BatchFinish(const Ids& ids) {
  for (const std::string& id : ids) {
    const auto work = m_WorkDictionary.find(id);
    m_BlockPercentsWork.Add(id, work != m_WorkDictionary.end() ? work->second.blockCount : 0);
  }
  m_BatchFinish = true;
  m_BatchFinishLast = false;
}

bool RegionBlockManager::hasPlayer() const { return !m_Game.save.account.playerId.empty(); }

void RegionBlockManager::UpdateBlockPercents() {
  if (!hasPlayer()) return;
  m_AsksAhead = m_Tiles.empty() || (m_AsksAhead && !m_BlockPercentsWork.IsListEmpty());
  if (m_Fade == 0 && !m_BatchFinish && !m_AsksAhead) {
    m_BlockPercentsWork.ResponseProcess();
    return;
  }
  m_BlockPercentsWork.Process();
  if (m_BatchFinish && m_BlockPercentsWork.IsListEmpty()) {
    m_BatchFinish = false;
    m_BatchFinishLast = true;
  }
}

// The city blocks of a section whose last ones are marked from now on have to be read again: when all that
// waits has come, so that it happens once.
void RegionBlockManager::OnPercents(const std::vector<BlockPercent>& response) {
  bool nearlyAll = false;
  state::BlockPaints& paints = m_Game.work.blockPaints();
  m_IsReading = true;
  for (const BlockPercent& block : response) {
    if (block.percent) {
      nearlyAll |= paints.Set(m_Kind.level, block.blockId, *block.percent, block.painted > 0);
    } else {
      paints.SetUnknown(m_Kind.level, block.blockId);
    }
    if (!m_Kind.hasParts || !block.percent) continue;
    if (block.painted > 0) m_Parts.Prepare(block.blockId);
    state::BlockPaints::Inside inside{block.painted, {}, {}, 0};
    for (const auto& part : block.parts) inside.parts.push_back({part.blockId, part.share});
    for (const auto& place : block.places) inside.places.push_back({{place.lat, place.lng}, place.painted});
    paints.SetInside(m_Kind.level, block.blockId, std::move(inside));
  }
  m_IsReading = false;
  if (nearlyAll && !m_BlockPercentsWork.IsListEmpty()) return BatchFinish({});
  const bool last = std::exchange(m_BatchFinishLast, false);
  if (nearlyAll) m_BatchFinish = false;
  if (!m_Kind.opensOnVisit || !(nearlyAll || last)) return;
  if (m_Map.city) m_Map.city->states().Refresh();
}

}  // namespace field
