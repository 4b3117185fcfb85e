#pragma once

#include <memory>
#include <optional>

#include "engine/geo/geo_point.h"

namespace field {
struct NoteWork;
struct SpotWork;
}  // namespace field

namespace screens {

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

// By these a screen that goes back to Home says what the map is to show:
//   Back({{kFieldMode, FieldMode::Note}, {kNote, note}, …});
inline constexpr char kFreeCamera[] = "BackupFreeCamera";      // bool: it stays where the player left it
inline constexpr char kFieldMode[] = "BackupFieldMode";        // FieldMode
inline constexpr char kViewBefore[] = "ViewBefore";            // optional MapView, with another FieldMode
inline constexpr char kNoteMenuMode[] = "BackupNoteMenuMode";  // NoteMenuMode, with FieldMode::Note
inline constexpr char kNote[] = "NoteWork";                    // NoteRef, with FieldMode::Note
inline constexpr char kStampRally[] = "StampRallyWork";        // StampRallyRef, with FieldMode::StampRally
inline constexpr char kTargetSpot[] = "TargetSpotWork";        // SpotRef; none: all spots of the rally
inline constexpr char kRandomPlace[] = "GachaResult";          // BlockState::Random, shown once

// What the player comes to the extras for, by "objective".
enum class Objective { None, Deals, Convenient, Note };

// Home's inbox is the screen "MyMessageBox", else "PresentBox". Developers switch it.
inline bool msMyMessageBoxEnable = true;

}  // namespace screens
