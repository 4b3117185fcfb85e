#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "network/request/shared_records.h"

// Notes that players leave on the map. Members that begin with an underscore are used by the screens and
// never sent.
namespace network::records::Notes {

struct NoteCreate {
  std::string title;
  NoteLocationData location;
  std::string description;
  std::string imageId;  // id of a picture that was uploaded before; empty: no picture
  std::int32_t userDate = 0;
  std::optional<std::string> _viewName, _imageName;
  std::optional<std::vector<std::uint8_t>> _imageData;
  std::optional<std::string> _imageMimeTypes;
};
BOOST_DESCRIBE_STRUCT(NoteCreate, (),
                      (title, location, description, imageId, userDate, _viewName, _imageName, _imageData,
                       _imageMimeTypes))

struct NoteCreateResult {
  std::optional<Note> note;
  std::vector<Note> recentNotes;
  std::optional<PlayerNoteRemain> player;
  std::optional<BadgeCountResult> badge;
};
BOOST_DESCRIBE_STRUCT(NoteCreateResult, (), (note, recentNotes, player, badge))

struct NoteEdit {
  std::string title, description, imageId;
  std::int32_t userDate = 0;
  std::optional<std::string> _workId;  // id of the note
  std::optional<std::string> _viewName, _imageUrl;
};
BOOST_DESCRIBE_STRUCT(NoteEdit, (), (title, description, imageId, userDate, _workId, _viewName, _imageUrl))

struct NoteEditResult {
  std::optional<Note> note;
  std::vector<Note> recentNotes, notes;
};
BOOST_DESCRIBE_STRUCT(NoteEditResult, (), (note, recentNotes, notes))

struct NoteImageResult {
  std::string imageId;
};
BOOST_DESCRIBE_STRUCT(NoteImageResult, (), (imageId))

struct Tile {
  std::vector<TileNote> notes;
};
BOOST_DESCRIBE_STRUCT(Tile, (), (notes))

}  // namespace network::records::Notes
