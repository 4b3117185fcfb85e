#include "devtools/composer/score.h"

namespace composer {

namespace {

using enum Instrument;

constexpr double kEighth = 0.3;  // of the walking music: a hundred steps a minute

// Everything is in C major, and what sounds while walking uses its five notes without half steps: whatever
// the player does fits the music.

Piece Walk() {
  return {"BGM_FIELD_01",
          0.8f,
          {
              {Marimba, 0.50f, kEighth,
               "E5 . G5 . A5 . G5 E5  D5 . C5 . A4 . C5 .  A4 . C5 . D5 . E5 D5  D5 . . . . . G4 A4 "
               "C5 . E5 . G5 . E5 D5  C5 . . A4 C5 . D5 .  A4 . D5 . F5 . E5 D5  D5 . E5 . D5 . . . "
               "A5 . . G5 A5 . C6 .  G5 . . E5 D5 . . .  G5 . . E5 G5 . B5 .  A5 . . . E5 . . . "
               "C5 . D5 . F5 . A5 .  G5 . . E5 C5 . . .  D5 . E5 . F5 . D5 .  G4 . A4 . C5 . D5 .",
               0.15f},
              {Ukulele, 0.16f, 2 * kEighth,
               ". G4+C5+E5 . G4+C5+E5  . G4+C5+E5 . A4+C5+E5  . A4+C5+F5 . A4+C5+E5  . G4+B4+D5 . G4+B4+E5 "
               ". G4+C5+E5 . G4+C5+E5  . G4+C5+E5 . A4+C5+E5  . A4+D5+F5 . A4+C5+F5  . G4+B4+D5 . G4+C5+D5 "
               ". A4+C5+F5 . A4+C5+E5  . G4+B4+D5 . G4+B4+E5  . G4+B4+E5 . G4+B4+D5  . G4+C5+E5 . A4+C5+E5 "
               ". A4+C5+F5 . A4+C5+E5  . G4+C5+E5 . G4+C5+E5  . A4+D5+F5 . A4+C5+F5  . G4+C5+D5 . G4+B4+D5",
               -0.4f},
              {Bass, 0.42f, 2 * kEighth,
               "C3 . G2 .  A2 . E2 .  F2 . C3 .  G2 . D3 .  C3 . G2 .  A2 . E2 .  D3 . A2 .  G2 . G2 B2 "
               "F2 . C3 .  G2 . D3 .  E2 . B2 .  A2 . E2 .  F2 . C3 .  E2 . C3 .  D3 . A2 .  G2 . G2 B2"},
              {Pad, 0.045f, 8 * kEighth,
               "C4+E4+G4 A3+C4+E4+G4 F3+A3+C4+E4 G3+B3+D4+E4 C4+E4+G4 A3+C4+E4+G4 D4+F4+A4+C5 G3+B3+D4 "
               "F3+A3+C4+E4 G3+B3+D4+E4 E4+G4+B4+D5 A3+C4+E4+G4 F3+A3+C4+E4 C4+E4+G4 D4+F4+A4+C5 G3+C4+D4+F4",
               0.3f},
              {Shaker, 0.10f, kEighth,
               ". E8 . E8 . E8 . E8  . E8 . E8 . E8 E8 E8  . E8 . E8 . E8 . E8  . E8 . E8 . E8 E8 E8 "
               ". E8 . E8 . E8 . E8  . E8 . E8 . E8 E8 E8  . E8 . E8 . E8 . E8  . E8 . E8 . E8 E8 E8 "
               ". E8 . E8 . E8 . E8  . E8 . E8 . E8 E8 E8  . E8 . E8 . E8 . E8  . E8 . E8 . E8 E8 E8 "
               ". E8 . E8 . E8 . E8  . E8 . E8 . E8 E8 E8  . E8 . E8 . E8 . E8  . E8 . E8 . E8 E8 E8",
               0.5f},
          },
          0.18f,
          128 * kEighth};
}

Piece Night() {
  constexpr double kStep = 0.4;
  return {"BGM_NIGHT",
          0.7f,
          {
              {MusicBox, 0.42f, kStep,
               "E5 . . G5 . . A5 .  C6 . . A5 . . G5 .  E5 . . G5 . . D5 .  E5 . . . . . . . "
               "D5 . . E5 . . G5 .  A5 . . G5 . . E5 .  D5 . . C5 . . A4 .  C5 . . . . . . . "
               "A5 . . C6 . . D6 .  E6 . . D6 . . C6 .  A5 . . G5 . . E5 .  G5 . . . . . . . "
               "E5 . . D5 . . C5 .  A4 . . C5 . . D5 .  E5 . . D5 . . G4 .  C5 . . . . . . .",
               0.2f},
              {Pad, 0.06f, 8 * kStep,
               "A3+C4+E4+G4 F3+A3+C4+E4 C4+E4+G4 E4+G4+B4 D4+F4+A4 F3+A3+C4+E4 G3+B3+D4 A3+C4+E4 "
               "F3+A3+C4+E4 G3+B3+D4+E4 A3+C4+E4+G4 E4+G4+B4 F3+A3+C4+E4 D4+F4+A4+C5 G3+C4+D4 C4+E4+G4",
               -0.2f},
              {Bass, 0.26f, 4 * kStep,
               "A2 . F2 . C3 . E2 . D3 . F2 . G2 . A2 . F2 . G2 . A2 . E2 . F2 . D3 . G2 . C3 ."},
          },
          0.35f,
          128 * kStep};
}

Piece Tap(const char* cue, const char* notes, double step = 0.07, float volume = 0.55f) {
  return {cue, volume, {{Marimba, 0.6f, step, notes}}};
}

Piece Chime(const char* cue, const char* notes, double step = 0.08, float volume = 0.6f) {
  return {cue, volume, {{Bell, 0.5f, step, notes}, {Marimba, 0.3f, step, notes}}, 0.3f};
}

Piece Wind(const char* cue, const char* notes, double step = 0.05, float volume = 0.4f) {
  return {cue, volume, {{Breeze, 0.5f, step, notes}}};
}

}  // namespace

const std::vector<Sheet>& Score() {
  static const std::vector<Sheet> score{
      {"CueSheet_System",
       true,
       {
           Tap("SE_DECIDE", "G5 C6"),
           Tap("SE_DECIDE_2", "E5 G5 C6"),
           Tap("SE_CANCEL", "E5 C5"),
           Tap("SE_FAIL", "E4 . C4", 0.09),
           Tap("SE_MENU_OPEN", "C5 E5 G5", 0.05),
           Tap("SE_MENU_CLOSE", "G5 E5 C5", 0.05),
           Tap("SE_SUB_MENU_OPEN", "E5 A5", 0.05),
           Tap("SE_SUB_MENU_CLOSE", "A5 E5", 0.05),
           Tap("SE_SYSTEM_OPTION", "D5"),
           Tap("SE_ICON_DRAG", "A4", 0.07, 0.4f),
           Tap("SE_ICON_DROP", "E4", 0.07, 0.45f),
           Tap("SE_ICON_SET", "C5 G5", 0.06),
           Chime("SE_POPUP_MESSAGE", "G5 E6"),
           Chime("SE_INFO_LOG", "C6", 0.08, 0.4f),
           Wind("SE_WINDOW_SWIPE", "C7 E7"),
           Wind("SE_ZOOM_IN", "C6 E6 G6 C7"),
           Wind("SE_ZOOM_OUT", "C7 G6 E6 C6"),
           Tap("SE_GAUGE", "A5", 0.05, 0.35f),
           Tap("SE_GAUGE", "C6", 0.05, 0.35f),
           Chime("SE_MONEY", "E6 A6", 0.06, 0.45f),
           Tap("SE_POCKET_FULL", "A4 A4 E4", 0.1),
           {"SE_ITEM_EAT",
            0.5f,
            {{Marimba, 0.5f, 0.11, "C6 . G5 . C6"}, {Shaker, 0.5f, 0.11, ". E8 . E8 ."}}},
           {"SE_ITEM_PAINT",
            0.5f,
            {{Breeze, 0.5f, 0.16, "C6 E6 C6 E6"}, {Shaker, 0.25f, 0.08, "E8 E8 . . E8 E8"}}},
           {"SE_ITEM_UNFOLD", 0.5f, {{Breeze, 0.5f, 0.09, "G6 C7 G6"}, {Ukulele, 0.4f, 0.09, ". . C5 G5"}}},
           Chime("SE_SUB_FANFARE", "E5 G5 A5 . C6+E6", 0.1),
       }},
      {"CueSheet_Common",
       false,
       {
           {"ME_RANK_UP",
            0.8f,
            {{Marimba, 0.5f, 0.14, "G4 C5 E5 G5 . E5 G5 C6 . . C6+E6+G6"},
             {Bell, 0.3f, 0.14, ". . . G5 . . . C6 . . C6+E6+G6+C7"},
             {Pad, 0.1f, 0.14, "C4+E4+G4 _ _ _ F4+A4+C5 _ _ _ G4+C5+E5 _ _ _ _ _ _ _"},
             {Bass, 0.4f, 0.14, "C3 . . . F2 . . . C3"}},
            0.3f},
           {"ME_LEVEL_UP",
            0.75f,
            {{Marimba, 0.5f, 0.11, "C5 E5 G5 C6 . E6+C6"}, {Bell, 0.3f, 0.11, ". . . C6 . E6+G6"}},
            0.3f},
           Chime("SE_TREASURE_CHEST_RESULT", "C5 E5 G5 A5 C6 . C6+E6", 0.09),
           Chime("SE_OPEN_AREA_COMPLETED", "C5 E5 G5 C6 . G5 C6+E6+G6", 0.12, 0.7f),
           Chime("SE_OBJECTIVE_CHEST", "E5 A5 E5 A5", 0.11, 0.5f),
           Chime("SE_MAGIC_LIGHT_CHARGE_3", "C5 D5 E5 G5 A5 C6 D6 E6", 0.07),
       }},
      {"CueSheet_Battle",
       false,
       {
           Tap("SE_BATTLE_ENCOUNT", "A4 C5 E5 A5 . A5+E5", 0.08),
           Tap("SE_BATTLE_POCKET_OPEN", "D5 G5 A5", 0.05),
           Tap("SE_BATTLE_POCKET_CLOSE", "A5 G5 D5", 0.05),
       }},
      {"CueSheet_Field",
       false,
       {
           Walk(),
           Night(),
           // A painted block: the player who walks on plays a little tune.
           Chime("SE_OPEN_BLOCK", "G5 C6", 0.09),
           Chime("SE_OPEN_BLOCK", "A5 D6", 0.09),
           Chime("SE_OPEN_BLOCK", "C6 E6", 0.09),
           Chime("SE_OPEN_BLOCK", "D6 G6", 0.09),
           Chime("SE_OPEN_BLOCK", "C6 A5", 0.09),
           Chime("SE_OPEN_BLOCK_MULTI", "G5 A5 C6 D6 E6", 0.07),
           Chime("SE_HARVEST", "E6 D6 G6", 0.06, 0.5f),
           Tap("SE_APPEAR_PLACE", "C5 D5 G5", 0.06, 0.45f),
           Tap("SE_APPEAR_PROPS", "G4 C5", 0.06, 0.4f),
           Chime("SE_APPEAR_CHEST", "G4 D5 G5 A5", 0.08),
           Chime("SE_APPEAR_CHEST_2", "A4 E5 A5 C6", 0.08),
           Chime("SE_APPEAR_CHEST_3", "C5 G5 C6 E6", 0.08),
           Chime("SE_GET_CHEST", "C5 G5 E6"),
           Chime("SE_APPEAR_MONS_3D", "A4 D5 A5"),
           Wind("SE_DISAPPEAR_MONS", "A7 G7 E7 C7 A6", 0.06),
       }},
  };
  return score;
}

}  // namespace composer
