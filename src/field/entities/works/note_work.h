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
  std::string viewName;  // of its place
  engine::GeoPoint location;
  std::string title, mapTitle, description;
  std::string imageId, imageUrl;
  std::int64_t userDate = 0;  // the player's choice, Unix seconds
  std::int64_t updated = 0;   // when the server took the last change
  bool isVisible = false;

  void Setup(const network::records::Note& note);
  network::records::Notes::NoteEdit GetNoteEdit() const;
  // As the player has last written it, though the server may not have answered that.
  NoteWork WithLastWord() const;

  // What stands where the player wrote nothing.
  static std::string GetMapDisplayName(const std::string& mapTitle);
  std::string GetDisplayTitle() const { return GetMapDisplayName(title); }
  std::string GetDisplayDescription() const;

  // The date by the pattern of a client text, such as "NOTE_DATE_TIME"; 0 is now.
  static std::string GetDateTimeName(const char* patternId, std::int64_t unixTime);
};

}  // namespace field
