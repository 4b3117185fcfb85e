#pragma once

#include <memory>
#include <optional>

#include "engine/geo/geo_point.h"

namespace field {
struct NoteWork;
struct SpotWork;
}  // namespace field

namespace screens {

struct NoteDraft;
class StampRallyWork;

// What the map is for at the moment: it decides what is shown there and what a tap does.
enum class FieldMode { None, Normal, Remote, StampRally, Note };
// The page of the note menu.
enum class NoteMenuMode { None, NewNote, DetailNote, DetailNoteFromHistory, DetailNoteFromList, PutNote };

// From where the walk was seen before the map was for something else.
struct MapView {
  float distance;
  std::optional<engine::GeoPoint> place;  // none: the player's
};

using NoteRef = std::shared_ptr<field::NoteWork>;
using SpotRef = std::shared_ptr<field::SpotWork>;

struct Home {
  static constexpr char kName[] = "Home";
  FieldMode fieldMode = FieldMode::Normal;
  bool isFreeCamera = false;                      // it stays where the player left it
  std::optional<MapView> viewBefore{};            // with another mode than Normal
  std::optional<engine::GeoPoint> randomPlace{};  // shown once
  // -- With FieldMode::Note
  NoteMenuMode noteMenuMode = NoteMenuMode::None;
  NoteRef note{};
  std::shared_ptr<NoteDraft> newNote{};  // half written, in any mode
  // -- With FieldMode::StampRally
  std::shared_ptr<StampRallyWork> stampRally{};
  SpotRef targetSpot{};  // none: all spots of the rally
};

}  // namespace screens
