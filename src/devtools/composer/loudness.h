#pragma once

#include <vector>

#include "devtools/composer/instruments.h"

namespace composer {

// How loud people find a sound, in LUFS, by the usual measure (ITU-R BS.1770).
struct Loudness {
  std::vector<double> moments;  // of 0.4 seconds each, ten a second
  double loudest() const;
  double average() const;  // without its pauses
};

Loudness Measure(const Track& track);

}  // namespace composer
