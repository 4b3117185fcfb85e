#pragma once

#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "network/records/notes.h"
#include "network/services/resource.h"

namespace network::services {

// All changes of a note come in their order. A new one, or a picture, is called by the id under which it is
// sent, also by the server. Whoever names a draft has kept the same words in that file.
class MyNotes : public ApiRequest {
 public:
  enum class Sort { Title, Location, UserDateDesc, UpdatedDesc };
  enum class ValidationError { MaxNoteLocationInTile, InvalidNoteLocationRange };
  enum class EditError { Error, MaxNoteLocationInTile, InvalidNoteLocationRange, OutOfNote, NotFound };
  enum class GetError { NotFound };
  enum class PostImageError { InvalidType };

  static constexpr char kPath[] = "/my/notes";
  MyNotes() : ApiRequest(kPath) {}
  // Whether a note may be left there, and what the place is called.
  void GetValidate(const engine::GeoPoint& location, OnData<records::NoteLocation> onSuccess,
                   std::function<void(ValidationError)> onFailure = nullptr);
  void GetPaging(Sort sort, OnPage<records::Note> onSuccess, int pagingLimit, int pagingOffset);
  void Post(records::Notes::NoteCreate noteCreate, OnData<records::Notes::NoteCreateResult> onSuccess,
            std::function<void(EditError)> onFailure = nullptr, const std::string& id = "",
            const std::string& draft = "");
  void Get(const std::string& id, OnData<records::Note> onSuccess,
           std::function<void(GetError)> onFailure = nullptr);
  // The note that `_workId` names.
  void Put(records::Notes::NoteEdit noteEdit, OnData<records::Notes::NoteEditResult> onSuccess,
           std::function<void(EditError)> onFailure = nullptr, const std::string& draft = "");
  void Delete(const std::string& id, OnData<records::Notes::NoteEditResult> onSuccess,
              std::function<void(EditError)> onFailure = nullptr);
  // Sends a picture ahead; the note then names its id. A refused picture is left out there.
  void PostImage(std::string image, std::string fileName, std::string mimeType,
                 OnData<records::Notes::NoteImageResult> onSuccess,
                 std::function<void(PostImageError)> onFailure = nullptr, const std::string& noteId = "",
                 const std::string& id = "");

  static std::string ThingOf(const std::string& id) { return "note " + id; }
  // What the player has written there, though the server may not have answered it.
  static std::optional<records::Notes::NoteEdit> LastWord(const std::string& id);
  static bool IsBeingDeleted(const std::string& id);
  // New ones that the server hasn't answered.
  static std::vector<records::Note> OnTheirWay();
};

// The player's notes on a tile of the map, through the file cache.
class MyTiles : public ApiRequest {
 public:
  MyTiles() : ApiRequest("/my/tiles") {}
  void Get(int zoomLevel, int x, int y, OnData<records::Notes::Tile> onSuccess);
  // After a change to its notes.
  void RemoveTileCache(int zoomLevel, int x, int y);
};

}  // namespace network::services
