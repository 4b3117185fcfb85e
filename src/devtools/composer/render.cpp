#include <algorithm>
#include <cmath>
#include <ranges>
#include <sstream>
#include <stdexcept>

#include "devtools/composer/score.h"

namespace composer {

namespace {

constexpr double kStrum = 0.018;  // seconds from string to string

// "C4" is middle C; "F#5" and "Bb3" work too.
double Frequency(const std::string& note) {
  static const std::string kNames = "C.D.EF.G.A.B";
  const std::size_t place = kNames.find(note.at(0));
  if (place == std::string::npos || note.at(0) == '.') throw std::invalid_argument("no such note: " + note);
  const int shift = note.at(1) == '#' ? 1 : note.at(1) == 'b' ? -1 : 0;
  const int octave = std::stoi(note.substr(shift == 0 ? 1 : 2));
  return 440 * std::pow(2, (static_cast<int>(place) + shift + 12 * (octave - 4) - 9) / 12.);
}

void Play(const Part& part, Track& track) {
  std::istringstream words(part.notes);
  const std::vector<std::string> steps{std::istream_iterator<std::string>(words), {}};
  for (std::size_t i = 0; i < steps.size(); ++i) {
    if (steps[i] == "." || steps[i] == "_") continue;
    std::size_t end = i + 1;
    while (end < steps.size() && steps[end] == "_") ++end;
    double at = part.start + static_cast<double>(i) * part.step;
    std::istringstream chord(steps[i]);
    for (std::string note; std::getline(chord, note, '+'); at += kStrum) {
      track.Add(at, Note(part.instrument, Frequency(note), static_cast<double>(end - i) * part.step),
                part.gain, part.pan);
    }
  }
}

}  // namespace

Track Render(const Piece& piece) {
  Track track;
  for (const Part& part : piece.parts) Play(part, track);
  AddRoom(track, piece.room);

  const auto loop = static_cast<std::size_t>(piece.loop * kRate) * 2;
  if (loop > 0) {
    for (std::size_t i = loop; i < track.samples.size(); ++i) track.samples[i % loop] += track.samples[i];
    track.samples.resize(loop);
  }

  float peak = 0;
  for (const float sample : track.samples) peak = std::max(peak, std::abs(sample));
  for (float& sample : track.samples) sample *= 0.7f / peak;
  if (loop == 0) {  // the inaudible end
    const auto heard = std::ranges::find_if(track.samples | std::views::reverse,
                                            [](float sample) { return std::abs(sample) > 0.002f; });
    track.samples.resize(static_cast<std::size_t>(heard.base() - track.samples.begin() + 1) / 2 * 2);
  }
  return track;
}

}  // namespace composer
