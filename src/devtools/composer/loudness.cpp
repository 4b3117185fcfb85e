#include "devtools/composer/loudness.h"

#include <algorithm>
#include <cmath>

namespace composer {

namespace {

// A second-order filter. The coefficients below are for 48,000 samples a second.
struct Filter {
  double b0, b1, b2, a1, a2;
  double s1 = 0, s2 = 0;

  double operator()(double in) {
    const double out = b0 * in + s1;
    s1 = b1 * in - a1 * out + s2;
    s2 = b2 * in - a2 * out;
    return out;
  }
};
static_assert(kRate == 48000);
// kHead imitates the effect of the listener's head. kLow weakens low frequencies, as hearing does.
constexpr Filter kHead{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241,
                       0.73248077421585};
constexpr Filter kLow{1, -2, 1, -1.99004745483398, 0.99007225036621};

constexpr double kSilence = -70;

double Lufs(double power) { return std::max(kSilence, -.691 + 10 * std::log10(std::max(power, 1e-12))); }
double Power(double lufs) { return std::pow(10, (lufs + .691) / 10); }

double Mean(const std::vector<double>& moments, double from) {
  double sum = 0;
  int count = 0;
  for (const double lufs : moments) {
    if (lufs <= from) continue;
    sum += Power(lufs);
    ++count;
  }
  return count > 0 ? Lufs(sum / count) : kSilence;
}

}  // namespace

Loudness Measure(const Track& track) {
  constexpr std::size_t kTenth = kRate / 10, kMoment = 4;
  std::vector<double> tenths(track.samples.size() / 2 / kTenth + 1 +
                             2 * (kMoment - 1));  // includes silence at both ends
  for (std::size_t side = 0; side < 2; ++side) {
    Filter head = kHead, low = kLow;
    for (std::size_t i = 0; i < track.samples.size() / 2; ++i) {
      const double sample = low(head(track.samples[2 * i + side]));
      tenths[i / kTenth + kMoment - 1] += sample * sample / kTenth;
    }
  }
  Loudness loudness;
  for (std::size_t i = 0; i + kMoment <= tenths.size(); ++i) {
    loudness.moments.push_back(Lufs((tenths[i] + tenths[i + 1] + tenths[i + 2] + tenths[i + 3]) / kMoment));
  }
  return loudness;
}

double Loudness::loudest() const { return moments.empty() ? kSilence : *std::ranges::max_element(moments); }

double Loudness::average() const {
  constexpr double kPause = 10;  // LUFS below the average; quieter moments are pauses
  return Mean(moments, Mean(moments, kSilence) - kPause);
}

}  // namespace composer
