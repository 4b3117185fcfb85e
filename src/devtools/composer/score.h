#pragma once

#include <string>
#include <vector>

#include "devtools/composer/instruments.h"

namespace composer {

// What a sound is for, which tells how loud it is: fanfares over painting over buttons over music. What the
// player does with an item is as loud as painting, but never comes many times in one moment.
enum class Kind { Music, Button, Item, Painting, Fanfare };

// One voice of a sound. Notes are written a step apart: "C5" strikes, "C4+E4+G4" strums, "_" lets the last
// one sound on, "." is silent.
struct Part {
  Instrument instrument;
  float gain;
  double step;  // seconds
  std::string notes;
  float pan = 0;
};

// One sound of a cue. Rows with the same cue take turns when it is played.
struct Piece {
  std::string cue;
  Kind kind;
  std::vector<Tone> tones;
  float room = 0;
  float louder = 0;  // than others of its kind, in dB
  double loop = 0;   // seconds; what rings beyond is heard at the beginning
};

struct Sheet {
  std::string name;
  bool resident;  // part of the app; the others come in the sound packs
  std::vector<Piece> pieces;
};

const std::vector<Sheet>& Score();

// "C4" is middle C, 60; "F#5" and "Bb3" work too.
int NoteOf(const std::string& name);
double FrequencyOf(int note);
std::vector<Tone> Play(const std::vector<Part>& parts);

// Makes the sound as loud as it is to be played.
Track Render(const Piece& piece);

}  // namespace composer
