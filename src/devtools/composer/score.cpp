/*
 * Lists the sounds and the music by cue sheet, each with its notes, instruments, kind and loudness
 * offset. Small helpers fill in a Piece for a family of sounds, so that its members share
 * instruments, kind and room; entries that fit no family are written out in full. Notes become
 * tones while the table is built, but not yet audio: that is left to Render, which also sets the
 * loudness by kind.
 */
#include "devtools/composer/score.h"

#include "devtools/composer/music.h"

namespace composer {

namespace {

using enum Instrument;

// Everything is in C major. Sounds that are heard while walking use only the five notes of the pentatonic
// scale, so that they always fit the music.

Piece Music(const char* cue, const Song& song, float room) {
  // The loop is as long as the song, so Render folds the echo that rings on past the end into the
  // beginning. Kind::Music also makes Render go by the average loudness and leave the end uncut.
  return {.cue = cue, .kind = Kind::Music, .tones = Perform(song), .room = room, .loop = song.seconds()};
}

// The short, dry sound of a pressed button, which isn't part of any melody.
Piece Knock(const char* cue, const char* notes, double step = .06, float louder = 0) {
  // Render scales the finished piece to its target, so its loudness is set by louder and not by
  // the gain of 1. Buttons aim at -23 LUFS; the -2 of "SE_MENU_OPEN" makes that -25. With a step
  // of .045, the second note starts .045 s after the first.
  return {.cue = cue, .kind = Kind::Button, .tones = Play({{Wood, 1, step, notes}}), .louder = louder};
}

// Softer than Knock by default: -1 brings the -23 LUFS of a button to -24. "C6 E6 G6 C7" with a
// step of .05 starts its last note at .15 s.
Piece Wind(const char* cue, const char* notes, double step = .05, float louder = -1) {
  return {.cue = cue, .kind = Kind::Button, .tones = Play({{Breeze, 1, step, notes}}), .louder = louder};
}

// A sound that draws the player's attention to a message.
Piece Call(const char* cue, const char* notes, double step = .08, float louder = 0) {
  // Both parts get the same notes and step, so bell and wood strike together and are heard as one
  // sound. Their gains only set the balance between the two, as Render scales the mix.
  return {.cue = cue,
          .kind = Kind::Button,
          .tones = Play({{Bell, .4f, step, notes}, {Wood, .4f, step, notes}}),
          .room = .08f,
          .louder = louder};
}

// The bell leads the marimba, .5 to .35. Painting aims at -20 LUFS, so the -1.5 of "SE_OPEN_BLOCK"
// gives -21.5.
Piece Chime(const char* cue, const char* notes, double step = .09, float louder = 0) {
  return {.cue = cue,
          .kind = Kind::Painting,
          .tones = Play({{Bell, .5f, step, notes}, {Marimba, .35f, step, notes}}),
          .room = .15f,
          .louder = louder};
}

// All parts count from the same start, so rests are what keeps them aligned: in "ME_RANK_UP" the
// ninth word of the marimba, the bell and the bass falls on 8 * .13 = 1.04 s. A part that loses a
// word drifts from the others.
Piece Fanfare(const char* cue, std::vector<Part> parts, float louder = 0) {
  return {.cue = cue, .kind = Kind::Fanfare, .tones = Play(parts), .room = .2f, .louder = louder};
}

// The caller chooses the kind, Item or Painting in this score; both aim at -20 LUFS, so the -1
// gives -21. Parts may have different steps: in "SE_ITEM_PAINT" the fifth word of the shaker, at 4
// * .08 = .32 s, meets the third of the breeze, at 2 * .16 s.
Piece Action(Kind kind, const char* cue, const std::vector<Part>& parts) {
  return {.cue = cue, .kind = kind, .tones = Play(parts), .room = .05f, .louder = -1};
}

}  // namespace

// Pieces with the same cue are variations, and their order in the list is the order in which they
// play, so "SE_OPEN_BLOCK" goes through its five in turn. Only the first sheet is resident.
const std::vector<Sheet>& Score() {
  // The first call does all the work, including the three songs; later ones return the same table.
  // A misspelt note makes NoteOf throw here, which leaves the table unbuilt, and the next call
  // starts again.
  static const std::vector<Sheet> score{
      {"CueSheet_System",
       true,
       {
           Knock("SE_DECIDE", "A5 E6", .045),
           Knock("SE_DECIDE_2", "A5 C6 E6", .045),
           Knock("SE_CANCEL", "C6 F5", .055),
           {.cue = "SE_FAIL",
            .kind = Kind::Button,
            .tones = Play({{Horn, .4f, .06, "E5 _ . D5 _ _"}, {Wood, .4f, .06, "E5 . . D5"}}),
            .louder = 1.5f},
           Knock("SE_MENU_OPEN", "G5 C6 F6", .04, -2),  // softer, as the sound of the tap comes just before
           Knock("SE_MENU_CLOSE", "F6 C6 G5", .04, -2),
           Knock("SE_SUB_MENU_OPEN", "C6 F6", .04, -1),
           Knock("SE_SUB_MENU_CLOSE", "F6 C6", .04, -1),
           Knock("SE_SYSTEM_OPTION", "D6"),
           Knock("SE_ICON_DRAG", "G5", .06, -1.5f),
           Knock("SE_ICON_DROP", "C5", .06, -1),
           Knock("SE_ICON_SET", "C5 G5", .05, -1),
           Call("SE_POPUP_MESSAGE", "G5 D6"),
           Call("SE_INFO_LOG", "C6", .08, -1.5f),
           Wind("SE_WINDOW_SWIPE", "C7 E7"),
           Wind("SE_ZOOM_IN", "C6 E6 G6 C7"),
           Wind("SE_ZOOM_OUT", "C7 G6 E6 C6"),
           Knock("SE_GAUGE", "A6", .05, -1.5f),
           Knock("SE_GAUGE", "C7", .05, -1.5f),
           Call("SE_MONEY", "E6 A6", .06),
           Knock("SE_POCKET_FULL", "A5 A5 E5", .09, 1),
           Action(Kind::Item, "SE_ITEM_EAT",
                  {{Wood, .6f, .11, "E5 . C5 . E5"}, {Brush, .5f, .11, "C4 . C4 . C4"}}),
           Action(Kind::Item, "SE_ITEM_PAINT",
                  {{Breeze, .5f, .16, "C6 E6 C6 E6"}, {Shaker, .25f, .08, "C4 C4 . . C4 C4"}}),
           Action(Kind::Item, "SE_ITEM_UNFOLD",
                  {{Breeze, .5f, .09, "G6 C7 G6"}, {Ukulele, .6f, .09, ". . C5 G5"}}),
           Fanfare("SE_SUB_FANFARE",
                   {{Marimba, .5f, .1, "E5 G5 A5 . C6+E6"}, {Bell, .4f, .1, "E5 G5 A5 . C6+E6"}}, -1),
       }},
      {"CueSheet_Common",
       false,
       {
           Fanfare("ME_RANK_UP", {{Marimba, .5f, .13, "G4 C5 E5 G5 . E5 G5 . C6+E6"},
                                  {Horn, .12f, .13, "G4 C5 E5 G5 _ E5 G5 _ C5 _ _ _ _"},
                                  {Horn, .1f, .13, ". . . E4 _ C4 E4 _ G4 _ _ _ _", -.3f},
                                  {Bell, .25f, .13, ". . . G5 . . . . E6+G6"},
                                  {Ukulele, .4f, .13, ". . . C4+E4+G4 . . G4+B4+D5 . C4+G4+C5+E5", .3f},
                                  {Bass, .5f, .13, "C3 . . C3 . . G2 . C3"}}),
           Fanfare("ME_LEVEL_UP", {{Marimba, .5f, .11, "C5 E5 G5 C6 . C6+E6"},
                                   {Bell, .3f, .11, ". . . C6 . E6+G6"},
                                   {Ukulele, .4f, .11, ". . . . . C4+G4+C5+E5", .3f},
                                   {Bass, .4f, .11, "C3 . . . . C3"}}),
           Chime("SE_TREASURE_CHEST_RESULT", "C6 E6", .05, -1),
           // A fanfare that continues the one for a new rank, which comes before it.
           Fanfare("SE_OPEN_AREA_COMPLETED", {{Bell, .5f, .11, "C6 D6 E6 G6 . E6+G6+C7"},
                                              {Marimba, .4f, .11, "C5 D5 E5 G5 . C5+E5"},
                                              {Bass, .4f, .11, ". . . . . C3"}}),
           Fanfare("SE_OBJECTIVE_CHEST",
                   {{Bell, .4f, .1, "E5 A5 C6 . E6"},
                    {Marimba, .4f, .1, "E5 A5 C6 . E6"},
                    {Shaker, .2f, .1, "C4 C4 C4 . C4"}},
                   -1),
           Chime("SE_MAGIC_LIGHT_CHARGE_3", "C5 D5 E5 G5 A5 C6 D6 E6", .07, 1),
       }},
      {"CueSheet_Battle",
       false,
       {
           Fanfare("SE_BATTLE_ENCOUNT", {{Marimba, .5f, .08, "A4 C5 E5 A5 . A5+E5"}}, -1),
           Knock("SE_BATTLE_POCKET_OPEN", "D5 G5 A5", .05),
           Knock("SE_BATTLE_POCKET_CLOSE", "A5 G5 D5", .05),
       }},
      {"CueSheet_Field",
       false,
       {
           Music("BGM_FIELD_01", DaySong(), .13f),
           Music("BGM_NIGHT", NightSong(), .24f),
           Music("BGM_TITLE", TitleSong(), .2f),
           // The sounds of a painted block. Each painted block plays the next of them, so that the player
           // makes a little tune while walking.
           Chime("SE_OPEN_BLOCK", "G5 C6", .09, -1.5f),
           Chime("SE_OPEN_BLOCK", "A5 D6", .09, -1.5f),
           Chime("SE_OPEN_BLOCK", "C6 E6", .09, -1.5f),
           Chime("SE_OPEN_BLOCK", "D6 G6", .09, -1.5f),
           Chime("SE_OPEN_BLOCK", "C6 A5", .09, -1.5f),
           Chime("SE_OPEN_BLOCK_MULTI", "G5 A5 C6 D6 E6", .07),
           {.cue = "SE_HARVEST",
            .kind = Kind::Painting,
            .tones = Play({{Ukulele, .8f, .07, "C5 E5 G5 C6"}, {Triangle, .25f, .07, ". . . C7"}}),
            .room = .1f},
           Action(Kind::Painting, "SE_APPEAR_PLACE",
                  {{Wood, .4f, .06, "C5 D5 G5"}, {Marimba, .3f, .06, "C5 D5 G5"}}),
           // The sound of plants that appear on a painted block. It is soft, as the sound of painting plays
           // with it.
           {.cue = "SE_APPEAR_PROPS",
            .kind = Kind::Painting,
            .tones = Play({{Breeze, .6f, .07, "G5 C6"}, {Brush, .3f, .07, ". C4"}}),
            .louder = -7},
           Chime("SE_APPEAR_CHEST", "G4 D5 G5 A5", .08),
           Chime("SE_APPEAR_CHEST_2", "A4 E5 A5 C6", .08),
           Chime("SE_APPEAR_CHEST_3", "C5 G5 C6 E6", .08),
           Chime("SE_GET_CHEST", "C5 G5 E6", .08),
           Chime("SE_APPEAR_MONS_3D", "A4 D5 A5", .08),
           Action(Kind::Painting, "SE_DISAPPEAR_MONS", {{Breeze, .5f, .06, "A7 G7 E7 C7 A6"}}),
       }},
  };
  return score;
}

}  // namespace composer
