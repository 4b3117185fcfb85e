/*
 * Composes three songs as constant data: a day and a night piece in bars of eight eighths, and a
 * title waltz in bars of six. The accompaniment patterns are named constants that passages share,
 * while most melodies are written in place. Each passage pairs a line of chords, one word a bar,
 * with its players, and With joins soloists to a ready-made band. Nothing becomes a tone here:
 * Score() hands the songs to Perform. A song is built at its first request, and callers then share
 * one constant object.
 */
#include "devtools/composer/music.h"

namespace composer {

namespace {

using enum Instrument;

// ---- Day: ninety-six beats a minute

const Player kStrums{Ukulele, .51f, ". . 1234 . . 34 1234 432 | . . 1234 . 34 . 1234 .", -.35f};
// No passage of the day song combines these picks with kDayBand, whose strums already fill the
// ukulele's place. The picks have no rests: a string is plucked on each of the eight eighths,
// .3125 s apart.
const Player kPicks{Ukulele, .58f, "1 3 4 2 3 4 2 3 | 1 3 4 3 2 4 3 2", -.35f};
// Each word fills one eighth, and "_" prolongs the sound before it, so a bar must come to exactly
// eight words. The first bar here rests on its fourth and seventh eighths.
const Player kWalkingBass{Bass, .26f, "R _ _ . V _ . R | R _ _ . V _ N _"};
// The calmer bass for passages without kDayBand, which brings kWalkingBass along; both together
// would double the bass. Its first note lasts six eighths, 6 * .3125 = 1.875 s.
const Player kLongBass{Bass, .23f, "R _ _ _ _ _ V _ | R _ _ _ _ _ _ ."};
// Plays all but the last of the sixteen eighths. A passage takes either this or kFewShakes, not
// both.
const Player kShaker{Shaker, .34f, "x x X x x x X x | x x X x x X X .", .4f};
const Player kFewShakes{Shaker, .28f, ". . X . . . X x | . . X . . . X .", .4f};
// Falls on the second and fourth beats, the third and seventh eighths of a bar, where kDrum is
// silent. The extra stroke on the sixth eighth of the second bar leads into the last beat.
const Player kBrush{Brush, .26f, ". . X . . . X . | . . X . . x X .", .1f};
const Player kDrum{Drum, .32f, "X . . x . . . . | X . . . x . . ."};
const Player kAir{Pad, .07f, "1234 _ _ _ _ _ _ _", .25f};
// Holds copies of the players, so it has to stay below them: the constants of a file are
// initialised from top to bottom, and a band placed higher would copy players that don't exist
// yet.
const std::vector kDayBand{kStrums, kWalkingBass, kShaker, kBrush, kDrum, kAir};

// One word for each of the eight bars of kTheme; the comma in "Dm7,G7" puts two chords into the
// seventh bar without adding a word. Whoever adds or removes a bar here has to do the same in all
// melodies played over this line.
constexpr const char* kThemeChords = "C Am7 F G C/E Am7 Dm7,G7 C";
// The theme: up a sixth, down in steps, and a rest.
constexpr const char* kTheme =
    "G4 . E5 . D5 C5 . D5 | _ . . A4 . C5 . . | A4 . F5 . E5 D5 . C5 | D5 _ _ . . . G4 A4 |"
    "C5 . G5 . E5 D5 . E5 | _ . . C5 . A4 . . | D5 . E5 F5 . E5 . D5 | C5 _ _ _ . . . . ";

// ---- Night

const Player kNightPiano{Piano, .13f, "1234 _ _ _ . . 34 . | 1234 _ _ _ _ _ _ _", -.25f};
const Player kNightPicks{Piano, .18f, "1 . 2 . 3 . 4 . | 3 . 2 . 4 . 3 .", -.25f};
const Player kNightBass{Bass, .20f, "R _ _ _ _ _ . . | R _ _ _ V _ _ _"};
// Held through the whole bar, 8 * .45 = 3.6 s, for passages that do without kNightBand and its own
// bass.
const Player kNightLongBass{Bass, .18f, "R _ _ _ _ _ _ _"};
const Player kNightAir{Pad, .09f, "1234 _ _ _ _ _ _ _", .2f};
const Player kNightBrush{Brush, .36f, ". . . . X . . x | . . . . X . . .", .3f};
const Player kNightShaker{Shaker, .50f, "x . x . x . x x", -.4f};
const Player kStars{Triangle, .11f, ". . . . . . . . | . . . . . . . X | . . . . . . . . | . . . x . . . .",
                    .55f};
// Has no piano, so each passage that takes this band adds a piano part next to its melody:
// kNightPicks or one written in place.
const std::vector kNightBand{kNightBass, kNightAir, kNightBrush, kNightShaker};

// Eight bars again, with two chords in the seventh. Three passages share this line, so kNightTheme
// and the variation in NightSong both have to fit it.
constexpr const char* kNightChords = "Am7 Fmaj7 C G Am7 Fmaj7 Dm7,G C";
constexpr const char* kNightTheme =
    "A4 _ _ B4 C5 _ _ _ | E5 _ _ D5 C5 _ _ _ | G4 _ _ A4 C5 _ _ _ | B4 _ _ _ _ _ . . |"
    "A4 _ _ B4 C5 _ _ _ | E5 _ _ G5 A5 _ _ _ | F5 _ _ E5 D5 _ _ _ | C5 _ _ _ . . . . ";

// ---- The title: a waltz

const Player kWaltz{Ukulele, .54f, "1 . 234 . 234 . | 1 . 34 . 234 4", -.35f};
// Six words a bar, as a waltz has three beats of two eighths. The last passage of the title song
// writes these picks out for five bars and then lets them thin out and end, which a repeated
// pattern can't do.
const Player kHarp{Ukulele, .58f, "1 2 3 4 3 2 | 1 2 4 3 4 2", -.35f};
const Player kWaltzBass{Bass, .23f, "R _ _ _ . . | R _ _ _ V _"};
// Marks the second and third beats, the third and fifth eighths, and leaves the first beat to
// kWaltzBass.
const Player kWaltzBrush{Brush, .27f, ". . x . x . | . . X . x x", .2f};
const Player kWaltzAir{Pad, .07f, "1234 _ _ _ _ _", .25f};

// Combines the soloists with the accompanying band.
std::vector<Player> With(const std::vector<Player>& band, std::vector<Player> players) {
  // The soloists were taken by value, so the shared band stays as it is. They keep their place in
  // front, and the band follows in its own order: one melody with kDayBand makes 1 + 6 = 7
  // players.
  players.insert(players.end(), band.begin(), band.end());
  return players;
}

}  // namespace

// Twelve passages with 82 bars in all; at 8 * .3125 = 2.5 s a bar they take 205 s before the
// pause. A part has as many bars as the chords of its passage, or a number that divides them
// evenly, like the four bars of the bell over the eight of the theme.
const Song& DaySong() {
  // Built once, at the first call, even if several threads ask at the same time. It copies the
  // constants above, so it must not be called from a static initialiser of another file, which
  // could run before them.
  static const Song song{
      .eighth = .3125,
      .eighths = 8,
      .passages =
          {{"C F/C C G7sus", {kPicks, kFewShakes, {Bass, .23f, "R _ _ _ _ _ . . "}}, 1.4f},
           {kThemeChords, {{Marimba, .50f, kTheme, .12f}, kPicks, kWalkingBass, kFewShakes, kBrush}, 1.05f},
           {kThemeChords,
            With(kDayBand,
                 {{Marimba, .50f,
                   "G4 . E5 . D5 C5 . D5 | _ . . A4 . C5 . . | A4 . F5 . E5 D5 C5 . | D5 _ _ . . B4 C5 D5 |"
                   "E5 . G5 . E5 D5 . E5 | _ . A5 . G5 . E5 . | F5 . E5 D5 . B4 . D5 | C5 _ _ _ . . . . ",
                   .12f}})},
           // The second part: long, falling notes.
           {"Fmaj7 G Em7 Am7 Dm7 G7 C C",
            {{Flute, .23f,
              "A5 _ _ _ _ _ G5 _ | G5 _ _ _ D5 _ _ _ | E5 _ _ _ _ _ D5 _ | C5 _ _ _ _ _ . . |"
              "F5 _ _ _ _ _ E5 _ | D5 _ _ _ G5 _ _ _ | E5 _ _ _ _ _ _ _ | _ _ . . . . . . ",
              .05f},
             kPicks,
             kLongBass,
             kFewShakes,
             kDrum,
             kAir}},
           {"Fmaj7 G Em7 Am7 Fmaj7 Dm7 G7sus G7",
            With(kDayBand, {{Flute, .23f,
                             "A5 _ _ _ _ _ C6 _ | B5 _ _ _ G5 _ _ _ | G5 _ _ _ _ _ E5 _ | C5 _ _ _ E5 _ _ _ |"
                             "A5 _ _ _ G5 _ _ _ | F5 _ _ _ E5 _ D5 _ | D5 _ _ _ _ _ _ _ | _ _ _ _ . . . . ",
                             .05f},
                            {Marimba, .30f,
                             ". . . . . . . . | . . . . . D5 . B4 | . . . . . . . . | . . . . . . A4 C5 |"
                             ". . . . . . . . | . . . . . . . . | . . G4 . C5 . D5 . | . . . . . . . . ",
                             .3f}})},
           // A passage without a melody.
           {"C F/C C G7sus",
            {kPicks,
             kLongBass,
             kShaker,
             {Bell, .07f, ". . . . G5 . . . | . . . . . . . . | . . . . E5 . . . | . . . . . . . .", .45f}},
            1.3f},
           {kThemeChords,
            With(kDayBand,
                 {{Piano, .32f, kTheme, .1f},
                  {Bell, .07f, ". . E6 . . . . . | . . . . . . . . | . . C6 . . . . . | . . . . . . . .",
                   .45f}})},
           // A quiet passage: few notes, no drum.
           {"Am7 Em7 Fmaj7 C/E Dm7 Am7 G G",
            {{MusicBox, .32f,
              "E5 . . . C5 . B4 . | B4 _ _ _ . . . . | C5 . . . A4 . G4 . | G4 _ _ _ . . . . |"
              "A4 . . . C5 . D5 . | E5 _ _ _ _ . . . | D5 _ _ _ . . B4 . | . . . . . . . . ",
              .2f},
             {Pad, .10f, "1234 _ _ _ _ _ _ _", -.2f},
             {Bass, .21f, "R _ _ _ _ _ _ _"}},
            1.3f},
           {"Am7 Em7 Fmaj7 C/E Dm7 Em7 Fmaj7 G7sus",
            {{MusicBox, .32f,
              "E5 . . . C5 . B4 . | D5 _ _ _ . . B4 . | C5 . . . E5 . G5 . | E5 _ _ _ _ . . . |"
              "F5 . . . E5 . D5 . | G5 _ _ _ . . D5 . | C5 _ _ _ . . A4 . | D5 _ _ _ _ _ . . ",
              .2f},
             kPicks,
             {Pad, .09f, "1234 _ _ _ _ _ _ _", -.2f},
             kLongBass,
             kFewShakes},
            1.3f},
           {"C G7sus", {kPicks, kLongBass, kFewShakes, kBrush}, 1.3f},
           {kThemeChords,
            With(kDayBand, {{Marimba, .50f, kTheme, .12f},
                            {Flute, .13f,
                             "C6 _ _ _ _ _ _ _ | A5 _ _ _ _ _ _ _ | C6 _ _ _ _ _ _ _ | B5 _ _ _ _ _ . . |"
                             "C6 _ _ _ _ _ _ _ | A5 _ _ _ _ _ _ _ | A5 _ _ _ B5 _ _ _ | C6 _ _ _ _ _ . . ",
                             -.2f}})},
           // The return to the theme's key.
           {"F G C/E Am7 Dm7 G7sus Cadd9 Cadd9",
            {{Marimba, .42f,
              ". . . . A4 . C5 . | D5 _ _ _ . . . . | G4 . E5 . D5 C5 . . | . . . . . . . . |"
              ". . . . D5 . F5 . | G5 _ _ _ . . D5 . | C5 _ _ _ _ _ . . | . . . . . . . . ",
              .12f},
             {Ukulele, .54f,
              "1 3 4 2 3 4 2 3 | 1 3 4 3 2 4 3 2 | 1 3 4 2 3 4 2 3 | 1 3 4 3 2 4 3 2 | 1 3 4 2 3 4 2 3 | "
              "1 . 3 . 2 . 4 . | 1234 _ _ _ _ _ _ _ | . . . . . . . .",
              -.35f},
             {Bass, .22f, "R _ _ _ _ _ _ _"},
             {Pad, .07f, "1234 _ _ _ _ _ _ _", .25f}},
            1.3f}},
      .pause = 2};
  return song;
}

// Eight passages with 56 bars of 3.6 s, about 202 s before the pause. The opening returns as the
// fifth passage, this time with kNightLongBass. The closing "Cadd9" is written twice because a
// word stands for one bar and the chord lasts two.
const Song& NightSong() {
  static const Song song{
      .eighth = .45,
      .eighths = 8,
      .passages =
          {{"Am7 Fmaj7 C G7sus", {kNightPicks, kNightAir, kStars}, 1.4f},
           {kNightChords,
            {{MusicBox, .40f, kNightTheme, .15f}, kNightPiano, kNightBass, kNightAir, kStars},
            1.f},
           {kNightChords,
            With(kNightBand,
                 {{MusicBox, .40f,
                   "A4 _ _ B4 C5 _ _ _ | E5 _ _ D5 C5 _ A4 _ | G4 _ _ C5 E5 _ _ _ | D5 _ _ _ _ _ . . |"
                   "A4 _ _ B4 C5 _ _ _ | E5 _ _ G5 A5 _ _ C6 | A5 _ _ F5 D5 _ _ _ | C5 _ _ _ . . . . ",
                   .15f},
                  kNightPicks})},
           {"Fmaj7 Em7 Dm7 C Fmaj7 Em7 Dm7 G7sus",
            With(kNightBand,
                 {{Flute, .17f,
                   "C6 _ _ _ A5 _ _ _ | B5 _ _ _ G5 _ _ _ | A5 _ _ _ F5 _ _ _ | G5 _ _ _ _ _ . . |"
                   "C6 _ _ _ A5 _ _ _ | B5 _ _ _ G5 _ E5 _ | F5 _ _ _ D5 _ _ _ | G5 _ _ _ _ _ . . ",
                   .05f},
                  kNightPicks})},
           {"Am7 Fmaj7 C G7sus", {kNightPicks, kNightAir, kStars, kNightLongBass}, 1.4f},
           // A very sparse passage.
           {"Dm7 Am7 Dm7 Am7 Fmaj7 C/E Dm7 G7sus",
            {{Bell, .16f,
              ". . D5 . . . A5 . | . . . . E5 . . . | . . F5 . . . C6 . | . . . . . . . . |"
              ". . E5 . . . A5 . | . . . . G5 . . . | . . F5 . . . D5 . | . . . . . . . . ",
              .3f},
             {Pad, .12f, "1234 _ _ _ _ _ _ _", -.2f},
             kNightLongBass,
             kStars},
            1.4f},
           {kNightChords,
            With(kNightBand, {{Piano, .30f, kNightTheme, .1f},
                              {MusicBox, .13f,
                               ". . . . . . E6 . | . . . . . . . . | . . . . . . E6 . | . . . . D6 . . . |"
                               ". . . . . . E6 . | . . . . . . . . | . . . . . . . . | . . . . G5 . C6 . ",
                               .4f},
                              {Piano, .16f, "1 . 2 . 3 . 2 . | 1 . 2 . 3 . 2 .", -.3f}})},
           {"Fmaj7 G Am7 Em7 Fmaj7 G7sus Cadd9 Cadd9",
            {{MusicBox, .34f,
              ". . . . A4 _ C5 _ | D5 _ _ _ . . . . | A4 _ _ B4 C5 _ _ _ | . . . . . . . . |"
              ". . . . C5 _ E5 _ | D5 _ _ _ . . . . | C5 _ _ _ _ _ . . | . . . . . . . . ",
              .15f},
             kNightPiano,
             {Pad, .09f, "1234 _ _ _ _ _ _ _", .2f},
             kNightLongBass,
             kStars},
            1.2f}},
      .pause = 3};
  return song;
}

// With six eighths to the bar, patterns of eight words don't fit here, which is why even the held
// chords have a version of their own in kWaltzAir. The 36 bars of 6 * .3 = 1.8 s take 64.8 s
// before the pause.
const Song& TitleSong() {
  static const Song song{
      .eighth = .3,
      .eighths = 6,
      .passages = {{"C F/C C G7sus", {kHarp, kWaltzAir, {Bass, .21f, "R _ _ _ _ _"}}, 1.4f},
                   {"C Am7 F G C/E Am7 Dm7 G7",
                    {{Flute, .24f,
                      "G4 _ E5 _ _ _ | D5 _ C5 _ _ _ | A4 _ F5 _ _ _ | E5 _ D5 _ _ _ |"
                      "G4 _ G5 _ _ _ | E5 _ C5 _ _ _ | D5 _ E5 _ F5 _ | D5 _ _ _ . . ",
                      .05f},
                     kHarp,
                     kWaltzBass,
                     kWaltzAir}},
                   {"C Em7 F C/E Dm7 G7 C C",
                    {{Flute, .24f,
                      "G4 _ E5 _ _ _ | D5 _ B4 _ _ _ | C5 _ A5 _ _ _ | G5 _ E5 _ _ _ |"
                      "F5 _ E5 _ D5 _ | B4 _ _ _ D5 _ | C5 _ _ _ _ _ | _ _ . . . . ",
                      .05f},
                     {Bell, .10f, ". . E6 . . . | . . . . . . | . . A5 . . . | . . . . . .", .4f},
                     kWaltz,
                     kWaltzBass,
                     kWaltzBrush,
                     kWaltzAir}},
                   {"Am7 Em7 Fmaj7 C/E Dm7 Am7 F G7sus",
                    {{MusicBox, .34f,
                      "E5 . . . C5 . | B4 . . . . . | C5 . . . A4 . | G4 . . . . . |"
                      "F5 . . . D5 . | E5 . . . C5 . | A4 . C5 . F5 . | D5 . . . . . ",
                      .2f},
                     kHarp,
                     {Pad, .10f, "1234 _ _ _ _ _", -.2f},
                     {Bass, .21f, "R _ _ _ _ _"}},
                    1.3f},
                   {"C Em7 F C/E Dm7 G7 Cadd9 Cadd9",
                    {{Flute, .22f,
                      "G4 _ E5 _ _ _ | D5 _ B4 _ _ _ | C5 _ A5 _ _ _ | G5 _ E5 _ _ _ |"
                      "F5 _ E5 _ D5 _ | B4 _ _ _ D5 _ | C5 _ _ _ _ _ | _ _ _ _ . . ",
                      .05f},
                     {Marimba, .26f,
                      "G5 . . . . . | G5 . . . . . | A5 . . . . . | C6 . . . . . | A5 . . . . . | G5 . . . . "
                      ". | . . . . . . | . . . . . .",
                      .3f},
                     {Ukulele, .58f,
                      "1 2 3 4 3 2 | 1 2 4 3 4 2 | 1 2 3 4 3 2 | 1 2 4 3 4 2 | 1 2 3 4 3 2 | 1 . 2 . 3 . | "
                      "1234 _ _ _ _ _ | . . . . . .",
                      -.35f},
                     {Bass, .22f, "R _ _ _ _ _"},
                     kWaltzAir}}},
      .pause = 2.5};
  return song;
}

}  // namespace composer
