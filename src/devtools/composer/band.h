#pragma once

#include <string>
#include <vector>

#include "devtools/composer/instruments.h"

namespace composer {

// The part of one musician in a passage. The text has a word for each eighth, and "|" between the bars; a
// text that is shorter than the passage is repeated.
//   C5  a note      _  the note continues      .  silence
//   1 34 4321  voices of the bar's chord, counted from below and struck one after the other
//   R V N  root, fifth, and the step to the next root: for the bass
//   x X  a soft and a strong stroke
struct Player {
  Instrument instrument;
  float gain;
  std::string text;
  float pan = 0;
};

struct Passage {
  std::string chords;  // one chord for each bar, such as "C Am7 F/A", or two: "Dm7,G7"
  std::vector<Player> players;
  float loudness = 1;
};

struct Song {
  double eighth;  // seconds that an eighth lasts
  int eighths;    // number of eighths in a bar
  std::vector<Passage> passages;
  double pause = 0;  // seconds before the song repeats

  double seconds() const;
};

// Returns the tones of a song with small variations in time and strength, as if people played it.
std::vector<Tone> Perform(const Song& song);

}  // namespace composer
