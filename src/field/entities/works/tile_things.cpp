#include "field/entities/works/tile_things.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "field/city/city_block_manager.h"
#include "field/entities/works/city_block_note_manager.h"
#include "field/entities/works/city_block_place_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"
#include "framework/objects/call.h"
#include "masterdata/tables/places.h"
#include "network/request/outbox.h"
#include "network/request/shared_records.h"
#include "network/services/notes.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "tiles/convert.h"
#include "tiles/tile_assignment.h"

namespace field {

namespace {

// Returns the block on which a place is shown: the nearest one that has no place yet.
const tiles::TileBlock* BlockFor(const tiles::Place& place, const tiles::TileData& tile, const auto& taken) {
  const tiles::TileBlock* nearest = nullptr;
  double least = std::numeric_limits<double>::max();
  for (const tiles::TileBlock& block : tile.blocks) {
    const auto& at = block.representative_point;
    const double distance =
        std::hypot(at.latitude - place.point.latitude, at.longitude - place.point.longitude);
    if (distance >= least || taken.contains(block.block_id)) continue;
    nearest = &block;
    least = distance;
  }
  return nearest;
}

}  // namespace

void TileThings::OnStart() {
  CityBlockManager& city = *map_.city;
  city.onTileApplied.Add(*this, [this](const auto& tile, const auto& coord) { Apply(tile, coord); });
  city.onTileDestroyed.Add(*this, [this](const auto& coord) { Destroy(coord); });
  const auto load = [this](const glm::ivec3& coord, auto answer) {
    // Without an account, the player can't have written any notes yet.
    if (game_.save.account.playerId.empty()) return answer([] {});
    std::make_shared<network::services::MyTiles>()->Get(
        coord.z, coord.x, coord.y, framework::WhileAlive(*this, [=, this](const auto& tile) {
          answer([=, this] { ShowNotes(tile, coord); });
        }));
  };
  map_.tiles->SetLayer(tiles::TileLayer::MyTiles, load,
                       framework::WhileAlive(*this, [this](const glm::ivec3& coord) { HideNotes(coord); }));
  if (auto* outbox = network::Outbox::instance()) outbox->onChange.Add(*this, [this] { ShowNewNotes(); });
}

void TileThings::Apply(const tiles::TileData& tile, const glm::ivec3& tileCoord) {
  for (const tiles::Spot& spot : tile.spots) map_.spots->AddSpot(spot, tileCoord, false);

  auto& places = *map_.places;
  for (const tiles::Place& place : tile.places) {
    const auto kind = game_.tables.GetBlockPlace(place.type_id);
    const tiles::TileBlock* block = kind != nullptr ? BlockFor(place, tile, blocksWithPlace_) : nullptr;
    if (block == nullptr) continue;
    blocksWithPlace_[block->block_id] = tileCoord;
    places.AddPlace(place, kind->placeFunction);
    places.AddCityBlock(block->block_id, place.id, false);
  }
}

void TileThings::Destroy(const glm::ivec3& tileCoord) {
  if (map_.spots) map_.spots->RemoveTileCoord(tileCoord);
  auto* places = map_.places.get();
  std::erase_if(blocksWithPlace_, [&](const auto& entry) {
    const bool isGone = entry.second == tileCoord;
    if (isGone && places != nullptr) places->RemoveCityBlock(entry.first);
    return isGone;
  });
}

void TileThings::ShowNotes(const network::records::Notes::Tile& tile, const glm::ivec3& tileCoord) {
  if (noteTiles_[tileCoord]++ > 0) return;
  for (const auto& note : tile.notes) map_.notes->AddTileNote(note, tileCoord);
  ShowNewNotes();
}

// Shows new notes immediately, and removes those that the server has refused.
void TileThings::ShowNewNotes() {
  auto* shown = map_.notes.get();
  if (shown == nullptr) return;
  const auto notes = network::services::MyNotes::OnTheirWay();
  std::erase_if(newNotes_, [&](const auto& entry) {
    const auto& [id, tile] = entry;
    if (std::ranges::count(notes, id, &network::records::Note::id) > 0) return false;
    const NoteWork* note = shown->GetNoteWork(id);
    if (note != nullptr && note->updated == 0) shown->RemoveNote(id, tile);
    return true;
  });
  for (const auto& note : notes) {
    const auto& at = *note.noteLocation->location;
    const glm::ivec3 tile = tiles::TileAt({at.lat, at.lng}, tiles::kNotesZoom);
    if (!noteTiles_.contains(tile) || shown->GetNoteWork(note.id) != nullptr) continue;
    shown->AddNote(note, tile);
    newNotes_[note.id] = tile;
  }
}

void TileThings::HideNotes(const glm::ivec3& tileCoord) {
  const auto held = noteTiles_.find(tileCoord);
  if (held == noteTiles_.end() || --held->second > 0) return;
  noteTiles_.erase(held);
  if (map_.notes) map_.notes->RemoveTileCoord(tileCoord);
}

}  // namespace field
