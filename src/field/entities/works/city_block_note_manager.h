#pragma once

#include "field/entities/works/note_work.h"
#include "field/entities/works/tile_counts.h"
#include "field/entities/works/work_registry.h"

namespace network::records {
struct TileNote;
}

namespace field {

// The registry of notes. A note that is known only from a tile has no NoteWork yet, so the event contains
// everything that the map needs.
class CityBlockNoteManager : public WorkRegistry<NoteWork> {
 public:
  struct Activation {
    std::string uniqId;
    engine::GeoPoint location;
    std::string mapDisplayName;
    bool withEffect = false;
  };
  engine::Event<const Activation&> onActivation;
  NoteWork* GetNoteWork(std::string_view uniqId) const { return Find(uniqId); }

  // Adds a note that the player has written or opened.
  NoteWork& AddNote(const network::records::Note& note, const glm::ivec3& tileCoord);
  void AddTileNote(const network::records::TileNote& note, const glm::ivec3& tileCoord);
  // Shows a note that its tile may not list, because that only lists the newest ones of a place.
  void ShowNote(const NoteWork& note, const glm::ivec3& tileCoord);
  void RemoveNote(const std::string& noteUniqId, const glm::ivec3& tileCoord);
  void RemoveTileCoord(const glm::ivec3& tileCoord);

 private:
  void RemoveNote(const std::string& noteUniqId);

  TileCounts tiles_;
};

}  // namespace field
