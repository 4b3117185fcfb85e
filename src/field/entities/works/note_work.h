#pragma once

#include <cstdint>
#include <string>

#include "engine/geo/geo_point.h"

namespace network::records {
struct Note;
}
namespace network::records::Notes {
struct NoteEdit;
}

namespace field {

// A message that the player left at a place on the map.
struct NoteWork {
  std::string id;
  std::string viewName;  // name of the note's place
  engine::GeoPoint location;
  std::string title, mapTitle, description;
  std::string imageId, imageUrl;
  std::int64_t userDate = 0;  // date chosen by the player, Unix seconds
  std::int64_t updated = 0;   // when the server saved the last change; 0: never
  bool isVisible = false;

  void Setup(const network::records::Note& note);
  network::records::Notes::NoteEdit GetNoteEdit() const;
  // Returns the note with the player's last changes, even if the server hasn't confirmed them yet.
  NoteWork WithLastWord() const;

  // Return a default text where the player has written nothing.
  static std::string GetMapDisplayName(const std::string& mapTitle);
  std::string GetDisplayTitle() const { return GetMapDisplayName(title); }
  std::string GetDisplayDescription() const;

  // Formats a date with the pattern of a client text, such as "NOTE_DATE_TIME". A time of 0 means now.
  static std::string GetDateTimeName(const char* patternId, std::int64_t unixTime);
};

}  // namespace field
