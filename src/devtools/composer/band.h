#pragma once

#include <string>
#include <vector>

#include "devtools/composer/instruments.h"

namespace composer {

// One player of the band in a passage. The text has a word for each eighth, and "|" between the bars; one
// that is shorter than the passage begins again.
//   C5  a note      _  it sounds on      .  silence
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
  std::string chords;  // one a bar, such as "C Am7 F/A", or two with a comma between: "Dm7,G7"
  std::vector<Player> players;
  float loudness = 1;
};

struct Song {
  double eighth;  // seconds
  int eighths;    // in a bar
  std::vector<Passage> passages;
  double pause = 0;  // seconds before it begins again

  double seconds() const;
};

// As people play it: no stroke is quite like the last one, in time or in strength.
std::vector<Tone> Perform(const Song& song);

}  // namespace composer
