#pragma once

#include <vector>

// The small orchestra that plays the game's sounds and music. Everything is synthesised; no recording is
// used.
namespace composer {

constexpr int kRate = 48000;

enum class Instrument {
  Marimba,
  MusicBox,
  Bell,
  Piano,
  Ukulele,
  Bass,
  Flute,
  Pad,
  Horn,
  Wood,
  Breeze,
  Shaker,
  Brush,
  Drum,
  Triangle,
};

// One tone. Struck instruments fade by themselves; the others sound for `seconds`.
struct Tone {
  Instrument instrument;
  double frequency;
  double at = 0, seconds = 0;
  float strength = 1;  // a softer stroke also sounds duller
  float gain = 1;
  float pan = 0;      // -1 left, 1 right
  unsigned take = 0;  // random seed, which varies the sound slightly
};

// Stereo samples, left and right alternating.
struct Track {
  std::vector<float> samples;

  void Add(const Tone& tone);
  double seconds() const { return static_cast<double>(samples.size()) / 2 / kRate; }
};

// Adds the echo of a room; `amount` is 0 to 1.
void AddRoom(Track& track, float amount);

}  // namespace composer
