/*
 * Turns written notes into finished audio. Play reads the strings of a score into timed tones;
 * Render mixes them, adds the room, folds the echo of a loop back to its start and scales the
 * result to the loudness of its kind. Loudness is measured on the complete sound, and only
 * afterwards is an inaudible end cut. Samples alternate between two channels, so lengths must stay
 * even.
 */
#include <algorithm>
#include <cmath>
#include <future>
#include <ranges>
#include <sstream>
#include <stdexcept>

#include "devtools/composer/loudness.h"
#include "devtools/composer/score.h"

namespace composer {

namespace {

constexpr double kRoll = .018;   // seconds between two notes of a chord
constexpr float kHighest = .9f;  // peak of the samples; the encoding may raise it slightly

// The loudness of each Kind in LUFS, as heard with the default volume settings.
constexpr double kPlaces[] = {-26, -23, -20, -20, -17};
constexpr double kMusicSetting = .7;

// Mixes the tones on several threads, as a piece of music has thousands.
Track Mix(const std::vector<Tone>& tones) {
  constexpr std::size_t kPlayers = 8;
  std::vector<std::future<Track>> players;
  for (std::size_t player = 0; player < kPlayers; ++player) {
    // Each thread fills a track of its own, so no lock is needed: player 2 takes tones 2, 10, 18
    // and so on. The tones are only read, and get() below waits for the threads before Mix
    // returns.
    players.push_back(std::async(std::launch::async, [&tones, player] {
      Track track;
      for (std::size_t i = player; i < tones.size(); i += kPlayers) track.Add(tones[i]);
      return track;
    }));
  }
  Track mix;
  for (auto& player : players) {
    const Track track = player.get();
    mix.samples.resize(std::max(mix.samples.size(), track.samples.size()));
    std::ranges::transform(track.samples, mix.samples, mix.samples.begin(), std::plus());
  }
  return mix;
}

// Removes the inaudible end of a sound, and adds a short fade-out.
void CutEnd(Track& track, float peak) {
  constexpr float kHeard = .01f;
  constexpr std::size_t kFade = kRate / 10;
  const auto last = std::find_if(track.samples.rbegin(), track.samples.rend(),
                                 [&](float sample) { return std::abs(sample) > kHeard * peak; });
  // base() is one past the last audible sample. Rounding up to an even count keeps both channels
  // together: 7 becomes 8. A silent track becomes empty.
  track.samples.resize(static_cast<std::size_t>(last.base() - track.samples.begin() + 1) / 2 * 2);
  const std::size_t faded = std::min(track.samples.size() / 8, kFade);
  for (std::size_t i = 0; i < faded; ++i) {
    for (const std::size_t side : {1, 2})
      track.samples[track.samples.size() - 2 * i - side] *= static_cast<float>(i) / static_cast<float>(faded);
  }
}

}  // namespace

int NoteOf(const std::string& name) {
  static const std::string kNames = "C.D.EF.G.A.B";
  const std::size_t place = kNames.find(name.at(0));
  if (place == std::string::npos || name.at(0) == '.') throw std::invalid_argument("no such note: " + name);
  const int shift = name.at(1) == '#' ? 1 : name.at(1) == 'b' ? -1 : 0;
  // "C4" has to be 60, hence the + 1: "Bb3" gives 11 - 1 + 12 * 4 = 58.
  return static_cast<int>(place) + shift + 12 * (std::stoi(name.substr(shift == 0 ? 1 : 2)) + 1);
}

double FrequencyOf(int note) { return 440 * std::pow(2, (note - 69) / 12.); }

std::vector<Tone> Play(const std::vector<Part>& parts) {
  std::vector<Tone> tones;
  for (const Part& part : parts) {
    std::istringstream words(part.notes);
    const std::vector<std::string> steps{std::istream_iterator<std::string>(words), {}};
    for (std::size_t i = 0; i < steps.size(); ++i) {
      if (steps[i] == "." || steps[i] == "_") continue;
      std::size_t end = i + 1;
      while (end < steps.size() && steps[end] == "_") ++end;
      double at = static_cast<double>(i) * part.step;
      std::istringstream chord(steps[i]);
      // Notes of a chord start one after another, like a strum: "C4+E4+G4" at 0 s begins at 0,
      // .018 and .036 s.
      for (std::string note; std::getline(chord, note, '+'); at += kRoll) {
        tones.push_back({.instrument = part.instrument,
                         .frequency = FrequencyOf(NoteOf(note)),
                         .at = at,
                         .seconds = static_cast<double>(end - i) * part.step,
                         .gain = part.gain,
                         .pan = part.pan,
                         .take = static_cast<unsigned>(tones.size())});
      }
    }
  }
  return tones;
}

Track Render(const Piece& piece) {
  Track track = Mix(piece.tones);
  AddRoom(track, piece.room);

  const auto loop = static_cast<std::size_t>(piece.loop * kRate) * 2;
  if (loop > 0) {
    for (std::size_t i = loop; i < track.samples.size(); ++i) track.samples[i % loop] += track.samples[i];
    track.samples.resize(loop);
  }

  const bool isMusic = piece.kind == Kind::Music;
  const Loudness loudness = Measure(track);
  const double wanted = kPlaces[static_cast<std::size_t>(piece.kind)] + piece.louder;
  // Turns decibels into a factor: music measured at -20 and wanted at -26 gets 10^(-6 / 20) = .5,
  // then .5 / .7 = .72 to make up for the volume setting.
  const float gain =
      static_cast<float>(std::pow(10, (wanted - (isMusic ? loudness.average() : loudness.loudest())) / 20) /
                         (isMusic ? kMusicSetting : 1));
  float peak = 0;
  for (float& sample : track.samples) peak = std::max(peak, std::abs(sample *= gain));
  if (peak > kHighest) throw std::runtime_error(piece.cue + " is too short or too uneven to be so loud");
  // Music must keep the exact length of its loop.
  if (!isMusic) CutEnd(track, peak);
  return track;
}

}  // namespace composer
