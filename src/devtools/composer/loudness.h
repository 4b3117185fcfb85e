#pragma once

#include <vector>

#include "devtools/composer/instruments.h"

namespace composer {

// The perceived loudness of a sound in LUFS, measured according to ITU-R BS.1770.
struct Loudness {
  std::vector<double> moments;  // loudness of each 0.4 seconds, measured ten times per second
  double loudest() const;
  double average() const;  // average without the pauses of the sound
};

Loudness Measure(const Track& track);

}  // namespace composer
