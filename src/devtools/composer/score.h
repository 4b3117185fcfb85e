#pragma once

#include <string>
#include <vector>

#include "devtools/composer/instruments.h"

namespace composer {

// The purpose of a sound, which determines its loudness: fanfares are louder than painting, then come
// buttons, then music. Items are as loud as painting, but never repeat many times at once.
enum class Kind { Music, Button, Item, Painting, Fanfare };

// One voice of a sound. Its notes are one step apart: "C5" strikes, "C4+E4+G4" strums, "_" continues the last
// note, "." is silent.
struct Part {
  Instrument instrument;
  float gain;
  double step;  // seconds
  std::string notes;
  float pan = 0;
};

// One sound of a cue. A cue with several pieces plays them in turn.
struct Piece {
  std::string cue;
  Kind kind;
  std::vector<Tone> tones;
  float room = 0;
  float louder = 0;  // in dB, relative to other sounds of this kind
  double loop = 0;   // seconds until the sound repeats; the remaining echo is mixed into the beginning
};

struct Sheet {
  std::string name;
  bool resident;  // part of the app; the others are in the sound packs
  std::vector<Piece> pieces;
};

const std::vector<Sheet>& Score();

// Returns the number of a note: 60 for "C4", middle C. "F#5" and "Bb3" work, too.
int NoteOf(const std::string& name);
double FrequencyOf(int note);
std::vector<Tone> Play(const std::vector<Part>& parts);

// Renders the sound at its final loudness.
Track Render(const Piece& piece);

}  // namespace composer
