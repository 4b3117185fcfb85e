#pragma once

#include <memory>
#include <optional>

#include "engine/geo/geo_point.h"
#include "screens/destinations/rallies.h"

namespace field {
struct NoteWork;
}

namespace screens {

struct NoteDraft;

// The current purpose of the map. It decides what the map shows, and what a tap does.
enum class FieldMode { None, Normal, Remote, StampRally, Note };
// The page of the note menu.
enum class NoteMenuMode { None, NewNote, DetailNote, DetailNoteFromHistory, DetailNoteFromList, PutNote };

// The view of the map before it left the Normal mode.
struct MapView {
  float distance;
  std::optional<engine::GeoPoint> place;  // empty: the player's position
};

using NoteRef = std::shared_ptr<field::NoteWork>;

struct Home {
  static constexpr char kName[] = "Home";
  FieldMode fieldMode = FieldMode::Normal;
  bool isFreeCamera = false;                      // the camera stays where the player left it
  std::optional<MapView> viewBefore{};            // set in other modes than Normal
  std::optional<float> distanceBeforeWalk{};      // of the camera, while the map shows a recorded walk
  std::optional<engine::GeoPoint> randomPlace{};  // the place of a random paint, shown once
  // -- With FieldMode::Note
  NoteMenuMode noteMenuMode = NoteMenuMode::None;
  NoteRef note{};
  std::shared_ptr<NoteDraft> newNote{};  // an unfinished note; kept in all modes
  // -- With FieldMode::StampRally
  StampRallySpots rallySpots{};  // the list to which the player returns
  SpotRef targetSpot{};          // null: all spots of the rally
};

}  // namespace screens
