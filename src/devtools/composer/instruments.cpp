#include "devtools/composer/instruments.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <numbers>
#include <random>

namespace composer {

namespace {

using Random = std::minstd_rand;
constexpr double kTurn = 2 * std::numbers::pi;

// One partial of an instrument's sound: its frequency relative to the note, its loudness, and the time in
// which it falls to a third at middle C.
struct Partial {
  double ratio, gain, decay;
};

struct Timbre {
  std::vector<Partial> partials;
  double attack;          // seconds
  double release = 0;     // if above 0, the note is held and then fades for this time
  double noise = 0;       // share of noise in the sound, from breath or the stroke
  double noiseDecay = 0;  // seconds; 0: as long as the note
  double noiseAt = 0;     // centre of the noise in Hz; 0: the note itself
  double vibrato = 0;     // depth, as a share of the frequency
};

const Timbre& TimbreOf(Instrument instrument) {
  static const std::array<Timbre, 15> timbres{{
      {{{1, 1, .42}, {3.98, .24, .11}, {9.9, .05, .035}}, .002, 0, .12, .008, 2500},             // Marimba
      {{{1, 1, .8}, {2, .12, .5}, {4.1, .12, .14}, {6.8, .05, .05}}, .002, 0, .05, .004, 5000},  // MusicBox
      {{{1, 1, .48}, {2.01, .3, .36}, {3.01, .14, .25}, {4.2, .12, .14}, {5.43, .05, .08}}, .002},  // Bell
      {{{1, 1, 1.3}, {2, .3, .8}, {3, .12, .5}, {4, .06, .3}, {7.1, .05, .06}}, .004, .35, .04, .01, 900},
      {{}, .001},  // Ukulele
      {{{1, 1, .8}, {2, .55, .55}, {3, .3, .35}, {4, .14, .25}, {5, .07, .2}},
       .009,
       .12,
       .1,
       .02,
       700},                                                                           // Bass
      {{{1, 1, 0}, {2, .22, 0}, {3, .1, 0}, {4, .03, 0}}, .07, .16, .05, 0, 0, .004},  // Flute
      {{{.998, .5, 0}, {1.003, .5, 0}, {2.001, .2, 0}, {2.994, .12, 0}, {4.01, .05, 0}, {5.02, .02, 0}},
       .7,
       1.1,
       .015,
       0,
       0,
       .0015},                                                                                   // Pad
      {{{1, .6, 0}, {2, .5, 0}, {3, .4, 0}, {4, .25, 0}, {5, .15, 0}, {6, .08, 0}}, .025, .07},  // Horn
      {{{1, 1, .05}, {2.62, .5, .012}, {4.9, .2, .006}}, .0008, 0, .5, .003, 3500},              // Wood
      {{}, .08, .12, 1, 0, 0},                                                                   // Breeze
      {{}, .018, 0, 1, .035, 6800},                                                              // Shaker
      {{}, .006, 0, 1, .075, 3600},                                                              // Brush
      {{{1, 1, .11}, {1.6, .4, .05}, {2.9, .12, .03}}, .003, 0, .3, .008, 500},                  // Drum
      {{{1, .4, .8}, {1.51, .5, .6}, {2.27, .5, .5}, {2.93, .3, .3}}, .002},                     // Triangle
  }};
  return timbres[static_cast<std::size_t>(instrument)];
}

double Envelope(const Timbre& timbre, double t, double held) {
  const double rise = t < timbre.attack ? .5 - .5 * std::cos(std::numbers::pi * t / timbre.attack) : 1;
  if (timbre.release <= 0 || t < held) return rise;
  const double fall = (t - held) / timbre.release;
  return fall < 1 ? rise * (.5 + .5 * std::cos(std::numbers::pi * fall)) : 0;
}

// Adds noise around a frequency, made by a resonant filter.
void AddNoise(std::vector<float>& out, double height, double loud, double decay, Random& random) {
  std::uniform_real_distribution<double> any(-1, 1);
  const double f = 2 * std::sin(std::numbers::pi * std::min(height / kRate, .16));
  const double fade = decay > 0 ? std::exp(-1 / (decay * kRate)) : 1;
  double low = 0, band = 0;
  for (float& sample : out) {
    low += f * band;
    band += f * (any(random) - low - .6 * band);
    sample += static_cast<float>(loud * band);
    loud *= fade;
  }
}

void AddPartials(std::vector<float>& out, const Tone& tone, const Timbre& timbre, double register_) {
  constexpr double kWaves = 5, kFrom = .25;  // vibrato: oscillations per second, and its delay in seconds
  std::vector<double> turns(timbre.vibrato > 0 ? out.size() : 0);
  double turn = 0;
  for (std::size_t i = 0; i < turns.size(); ++i) {
    const double t = static_cast<double>(i) / kRate;
    const double bend = timbre.vibrato * std::min(1., t / kFrom) * std::sin(kTurn * kWaves * t + tone.take);
    turns[i] = turn += kTurn * tone.frequency * (1 + bend) / kRate;
  }
  for (const Partial& p : timbre.partials) {
    const double frequency = tone.frequency * p.ratio;
    if (frequency > kRate * .42) continue;
    const double gain = p.gain * std::pow(tone.strength, .5 * std::min(p.ratio - 1, 4.));
    if (!turns.empty()) {
      for (std::size_t i = 0; i < out.size(); ++i)
        out[i] += static_cast<float>(gain * std::sin(p.ratio * turns[i]));
      continue;
    }
    const double fade = p.decay > 0 ? std::exp(-1 / (p.decay * register_ * kRate)) : 1;
    const auto step = std::polar(fade, kTurn * frequency / kRate);
    std::complex<double> wave = gain;
    for (float& sample : out) {
      sample += static_cast<float>(wave.imag());
      wave *= step;
    }
  }
}

// Returns the sound of a plucked string: a short noise that circulates and loses its high frequencies.
std::vector<float> Pluck(const Tone& tone, Random& random) {
  constexpr double kRing = 1.1;  // seconds in which the sound of middle C falls to a third
  const double period = kRate / tone.frequency - .5;
  const auto length = static_cast<std::size_t>(period);
  const double rest = period - static_cast<double>(length), bend = (1 - rest) / (1 + rest);
  const double loss = std::exp(-1 / (kRing * std::sqrt(261.6 / tone.frequency) * tone.frequency));
  std::uniform_real_distribution<double> any(-1, 1);
  std::vector<double> line(length);
  double soft = 0, sum = 0;
  for (double& sample : line) sum += sample = soft += (.2 + .45 * tone.strength) * (any(random) - soft);
  double power = 0;
  for (double& sample : line) power += std::pow(sample -= sum / static_cast<double>(length), 2);
  const double level = .35 / std::sqrt(power / static_cast<double>(length));

  std::vector<float> out(static_cast<std::size_t>(2.2 * kRate));
  double before = 0, in = 0, passed = 0;
  for (std::size_t i = 0, at = 0; i < out.size(); ++i, at = (at + 1) % length) {
    const double now = line[at], mean = loss * (now + before) / 2;
    before = now;
    passed = bend * (mean - passed) + in;  // all-pass filter: delays by part of a sample, to tune the string
    in = mean;
    line[at] = passed;
    out[i] = static_cast<float>(level * now);
  }
  return out;
}

std::vector<float> Sound(const Tone& tone) {
  const Timbre& timbre = TimbreOf(tone.instrument);
  Random random(tone.take * 7919 + 1);
  random.discard(8);
  const double register_ = std::sqrt(261.6 / tone.frequency);  // higher notes fade sooner
  std::vector<float> out;
  if (tone.instrument == Instrument::Ukulele) {
    out = Pluck(tone, random);
  } else {
    double ring = 6 * timbre.noiseDecay;
    for (const Partial& p : timbre.partials) ring = std::max(ring, 6 * p.decay * register_);
    if (timbre.release > 0) ring = tone.seconds + timbre.release;
    out.resize(static_cast<std::size_t>(ring * kRate));
    AddPartials(out, tone, timbre, register_);
    if (timbre.noise > 0) {
      const double height = timbre.noiseAt > 0 ? timbre.noiseAt : tone.frequency;
      const double differs = std::uniform_real_distribution<double>(.85, 1.15)(random);
      AddNoise(out, height * differs, timbre.noise * (.5 + .5 * tone.strength), timbre.noiseDecay * differs,
               random);
    }
  }
  for (std::size_t i = 0; i < out.size(); ++i) {
    const double left = static_cast<double>(out.size() - i) / (.01 * kRate);  // a fade-out avoids a click
    out[i] *= static_cast<float>(Envelope(timbre, static_cast<double>(i) / kRate, tone.seconds) *
                                 std::min(1., left));
  }
  return out;
}

}  // namespace

void Track::Add(const Tone& tone) {
  const std::vector<float> mono = Sound(tone);
  const auto first = static_cast<std::size_t>(std::max(0., tone.at) * kRate) * 2;
  samples.resize(std::max(samples.size(), first + mono.size() * 2));
  const float angle = (tone.pan + 1) * std::numbers::pi_v<float> / 4;
  const float left = tone.gain * tone.strength * std::cos(angle),
              right = tone.gain * tone.strength * std::sin(angle);
  for (std::size_t i = 0; i < mono.size(); ++i) {
    samples[first + 2 * i] += mono[i] * left;
    samples[first + 2 * i + 1] += mono[i] * right;
  }
}

// Adds the echo of a room: eight walls reflect the sound to each other, so that no single echo stands out.
void AddRoom(Track& track, float amount) {
  if (amount <= 0) return;
  constexpr std::size_t kWalls = 8;
  // After how many samples each wall reflects the sound.
  constexpr std::array<std::size_t, kWalls> kWays{1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};
  constexpr float kKept = .83f, kSoft = .35f;  // share that a wall reflects; strength of its low-pass filter
  constexpr std::size_t kLast = kRate * 3 / 2;
  const std::size_t frames = track.samples.size() / 2 + kLast;
  track.samples.resize(frames * 2);
  std::array<std::vector<float>, kWalls> lines;
  for (std::size_t i = 0; i < kWalls; ++i) lines[i].resize(kWays[i]);
  std::array<float, kWalls> soft{};
  for (std::size_t frame = 0; frame < frames; ++frame) {
    float sum = 0;
    for (std::size_t i = 0; i < kWalls; ++i) {
      soft[i] += (1 - kSoft) * (lines[i][frame % kWays[i]] - soft[i]);
      sum += soft[i];
    }
    float* const out = &track.samples[2 * frame];
    const float in[] = {out[0], out[1]};
    for (std::size_t i = 0; i < kWalls; ++i) {
      lines[i][frame % kWays[i]] = in[i % 2] + kKept * (soft[i] - 2 * sum / kWalls);
      out[i % 2] += amount * (i % 4 < 2 ? soft[i] : -soft[i]) / 2;
    }
  }
}

}  // namespace composer
