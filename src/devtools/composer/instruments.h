#pragma once

#include <vector>

// The small orchestra that plays the game's sounds and music. Everything is computed; no recording is used.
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

// One tone as it is played. Struck instruments ring as long as they do; the others sound for `seconds`.
struct Tone {
  Instrument instrument;
  double frequency;
  double at = 0, seconds = 0;
  float strength = 1;  // a softer stroke is also a duller one
  float gain = 1;
  float pan = 0;      // -1 left, 1 right
  unsigned take = 0;  // no two strokes are quite the same
};

// Stereo samples, left and right in turn.
struct Track {
  std::vector<float> samples;

  void Add(const Tone& tone);
  double seconds() const { return static_cast<double>(samples.size()) / 2 / kRate; }
};

// The echo of a room, 0 to 1.
void AddRoom(Track& track, float amount);

}  // namespace composer
