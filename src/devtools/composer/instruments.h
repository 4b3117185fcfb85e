#pragma once

#include <vector>

// The small orchestra that plays the game's sounds and music. Everything is computed; no recording is used.
namespace composer {

constexpr int kRate = 32000;

// Stereo samples, left and right in turn.
struct Track {
  std::vector<float> samples;

  void Add(double at, const std::vector<float>& mono, float gain, float pan);  // pan: -1 left, 1 right
  double seconds() const { return static_cast<double>(samples.size()) / 2 / kRate; }
};

enum class Instrument { Marimba, Ukulele, Bass, Bell, MusicBox, Pad, Shaker, Breeze };

// One note. Struck instruments ring as long as they do; the others sound for `seconds`.
std::vector<float> Note(Instrument instrument, double frequency, double seconds);

// The echo of a room, 0 to 1.
void AddRoom(Track& track, float amount);

}  // namespace composer
