#pragma once

#include <string>
#include <vector>

#include "devtools/composer/instruments.h"

namespace composer {

// One voice of a piece. Notes are written a step apart: "C5" strikes, "C4+E4+G4" strums, "_" lets the last
// one sound on, "." is silent.
struct Part {
  Instrument instrument;
  float gain;
  double step;  // seconds
  std::string notes;
  float pan = 0;
  double start = 0;
};

// One sound of a cue. Rows with the same cue take turns when it is played.
struct Piece {
  std::string cue;
  float volume;
  std::vector<Part> parts;
  float room = 0.15f;
  double loop = 0;  // seconds; what rings beyond is heard at the beginning
};

struct Sheet {
  std::string name;
  bool resident;  // part of the app; the others come in the sound packs
  std::vector<Piece> pieces;
};

const std::vector<Sheet>& Score();

Track Render(const Piece& piece);

}  // namespace composer
