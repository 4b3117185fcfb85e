#include "devtools/composer/instruments.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <random>

namespace composer {

namespace {

// One of the tones that make up an instrument's sound: its place above the note, its loudness, and how long
// it takes to fall to a third at middle C.
struct Partial {
  double ratio, gain, decay;
};

struct Timbre {
  std::vector<Partial> partials;
  double attack;          // seconds
  double release = 0;     // above 0: held, then fading for so long
  double noise = 0;       // share of breath in the sound
  double noiseDecay = 0;  // seconds
};

const Timbre& TimbreOf(Instrument instrument) {
  static const std::array<Timbre, 8> timbres{{
      {{{1, 1, 0.38}, {3.98, 0.22, 0.10}, {9.9, 0.05, 0.03}}, 0.002, 0, 0.05, 0.006},           // Marimba
      {{{1, 1, 0.45}, {2, 0.5, 0.3}, {3, 0.28, 0.2}, {4, 0.12, 0.14}, {5, 0.06, 0.1}}, 0.003},  // Ukulele
      {{{1, 1, 0.5}, {2, 0.3, 0.3}, {3, 0.08, 0.2}}, 0.008},                                    // Bass
      {{{1, 1, 0.9}, {2.01, 0.3, 0.6}, {3.01, 0.14, 0.4}, {4.2, 0.12, 0.2}, {5.43, 0.05, 0.12}},
       0.002},                                                                         // Bell
      {{{1, 1, 0.8}, {2, 0.12, 0.5}, {4.1, 0.1, 0.12}, {6.8, 0.05, 0.05}}, 0.002},     // MusicBox
      {{{0.998, 0.5, 0}, {1.003, 0.5, 0}, {2.001, 0.16, 0}, {3, 0.05, 0}}, 0.5, 0.9},  // Pad
      {{}, 0.012, 0, 1, 0.03},                                                         // Shaker
      {{}, 0.08, 0.12, 1, 0},                                                          // Breeze
  }};
  return timbres[static_cast<std::size_t>(instrument)];
}

double Envelope(const Timbre& timbre, double t, double held) {
  const double rise = t < timbre.attack ? 0.5 - 0.5 * std::cos(std::numbers::pi * t / timbre.attack) : 1;
  if (timbre.release <= 0 || t < held) return rise;
  const double fall = (t - held) / timbre.release;
  return fall < 1 ? rise * (0.5 + 0.5 * std::cos(std::numbers::pi * fall)) : 0;
}

}  // namespace

void Track::Add(double at, const std::vector<float>& mono, float gain, float pan) {
  const auto first = static_cast<std::size_t>(at * kRate) * 2;
  samples.resize(std::max(samples.size(), first + mono.size() * 2));
  const float angle = (pan + 1) * std::numbers::pi_v<float> / 4;
  const float left = gain * std::cos(angle), right = gain * std::sin(angle);
  for (std::size_t i = 0; i < mono.size(); ++i) {
    samples[first + 2 * i] += mono[i] * left;
    samples[first + 2 * i + 1] += mono[i] * right;
  }
}

std::vector<float> Note(Instrument instrument, double frequency, double seconds) {
  const Timbre& timbre = TimbreOf(instrument);
  const double register_ = std::sqrt(261.6 / frequency);  // higher notes die away sooner
  double ring = 6 * timbre.noiseDecay;
  for (const Partial& p : timbre.partials) ring = std::max(ring, 6 * p.decay * register_);
  if (timbre.release > 0) ring = seconds + timbre.release;

  std::vector<float> out(static_cast<std::size_t>(ring * kRate));
  for (const Partial& p : timbre.partials) {
    if (frequency * p.ratio > kRate * 0.45) continue;
    const double turn = 2 * std::numbers::pi * frequency * p.ratio / kRate;
    const double fade = p.decay > 0 ? std::exp(-1 / (p.decay * register_ * kRate)) : 1;
    double loud = p.gain;
    for (std::size_t i = 0; i < out.size(); ++i, loud *= fade) {
      out[i] += static_cast<float>(loud * std::sin(turn * static_cast<double>(i)));
    }
  }
  if (timbre.noise > 0) {
    // Noise round the note's own height, from a resonant filter.
    std::minstd_rand random(1);
    std::uniform_real_distribution<double> any(-1, 1);
    const double f = 2 * std::sin(std::numbers::pi * std::min(frequency / kRate, 0.16));
    double low = 0, band = 0, loud = timbre.noise;
    const double fade = timbre.noiseDecay > 0 ? std::exp(-1 / (timbre.noiseDecay * kRate)) : 1;
    for (float& sample : out) {
      low += f * band;
      band += f * (any(random) - low - 0.6 * band);
      sample += static_cast<float>(loud * band);
      loud *= fade;
    }
  }
  for (std::size_t i = 0; i < out.size(); ++i) {
    const double left = static_cast<double>(out.size() - i) / (0.01 * kRate);  // no click at the very end
    out[i] *=
        static_cast<float>(Envelope(timbre, static_cast<double>(i) / kRate, seconds) * std::min(1., left));
  }
  return out;
}

void AddRoom(Track& track, float amount) {
  if (amount <= 0) return;
  constexpr std::array<std::size_t, 4> kEchoes{1187, 1361, 1559, 1733};  // samples, without common measure
  const std::size_t frames = track.samples.size() / 2 + kRate;
  track.samples.resize(frames * 2);
  for (std::size_t side = 0; side < 2; ++side) {
    std::vector<float> wet(frames);
    for (const std::size_t echo : kEchoes) {
      const std::size_t delay = echo + side * 23;
      std::vector<float> line(frames);
      float soft = 0;
      for (std::size_t i = delay; i < frames; ++i) {
        soft += 0.45f * (line[i - delay] - soft);  // walls take the high tones first
        line[i] = track.samples[2 * (i - delay) + side] + 0.74f * soft;
        wet[i] += line[i] / 4;
      }
    }
    for (std::size_t i = 0; i < frames; ++i) track.samples[2 * i + side] += amount * wet[i];
  }
}

}  // namespace composer
