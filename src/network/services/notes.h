#pragma once

#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "network/records/notes.h"
#include "network/services/resource.h"

namespace network::services {

// Changes of a note are sent in order. A new note or picture keeps the id of the request that creates it,
// also on the server. `draft` names a file with the same text, which is deleted once the change is stored.
class MyNotes : public ApiRequest {
 public:
  enum class Sort { Title, Location, UserDateDesc, UpdatedDesc };
  enum class ValidationError { MaxNoteLocationInTile, InvalidNoteLocationRange };
  enum class EditError { Error, MaxNoteLocationInTile, InvalidNoteLocationRange, OutOfNote, NotFound };
  enum class GetError { NotFound };
  enum class PostImageError { InvalidType };

  static constexpr char kPath[] = "/my/notes";
  MyNotes() : ApiRequest(kPath) {}
  // Checks whether a note may be left at a location, and gets the name of the place.
  void GetValidate(const engine::GeoPoint& location, OnData<records::NoteLocation> onSuccess,
                   std::function<void(ValidationError)> onFailure = nullptr);
  void GetPaging(Sort sort, OnPage<records::Note> onSuccess, int pagingLimit, int pagingOffset);
  void Post(records::Notes::NoteCreate noteCreate, OnData<records::Notes::NoteCreateResult> onSuccess,
            std::function<void(EditError)> onFailure = nullptr, const std::string& id = "",
            const std::string& draft = "");
  void Get(const std::string& id, OnData<records::Note> onSuccess,
           std::function<void(GetError)> onFailure = nullptr);
  // Changes the note whose id is `_workId`.
  void Put(records::Notes::NoteEdit noteEdit, OnData<records::Notes::NoteEditResult> onSuccess,
           std::function<void(EditError)> onFailure = nullptr, const std::string& draft = "");
  void Delete(const std::string& id, OnData<records::Notes::NoteEditResult> onSuccess,
              std::function<void(EditError)> onFailure = nullptr);
  // Uploads a picture before its note, which then refers to it by id. If the picture is refused, the note has
  // none.
  void PostImage(std::string image, std::string fileName, std::string mimeType,
                 OnData<records::Notes::NoteImageResult> onSuccess,
                 std::function<void(PostImageError)> onFailure = nullptr, const std::string& noteId = "",
                 const std::string& id = "");

  static std::string ThingOf(const std::string& id) { return "note " + id; }
  // Returns what the player has last written in a note, as long as the server hasn't answered it.
  static std::optional<records::Notes::NoteEdit> LastWord(const std::string& id);
  static bool IsBeingDeleted(const std::string& id);
  // Returns new notes that the server hasn't answered.
  static std::vector<records::Note> OnTheirWay();
};

// Gets the player's notes on a tile of the map, through the file cache.
class MyTiles : public ApiRequest {
 public:
  MyTiles() : ApiRequest("/my/tiles") {}
  void Get(int zoomLevel, int x, int y, OnData<records::Notes::Tile> onSuccess);
  // Removes the tile from the file cache; needed after a change to its notes.
  void RemoveTileCache(int zoomLevel, int x, int y);
};

}  // namespace network::services
