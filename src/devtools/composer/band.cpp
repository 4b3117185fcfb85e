#include "devtools/composer/band.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <numbers>
#include <random>
#include <sstream>
#include <stdexcept>

#include "devtools/composer/score.h"

namespace composer {

namespace {

constexpr double kStrum = .017;  // seconds between two strings of a strummed chord
constexpr int kOctave = 12;
constexpr int kLowestVoice = 57, kHome = 59;  // lowest note of a chord: at least A3, preferably B3
constexpr int kLowestBass = 38;               // D2
constexpr int kClash = 100;  // penalty for two voices a half step apart; outweighs any movement of the hand
constexpr double kDrumPitch = 82, kTrianglePitch = 3900;  // Hz

using Words = std::vector<std::string>;

Words Split(const std::string& text, char at = ' ') {
  Words words;
  std::istringstream in(text);
  for (std::string word; std::getline(in, word, at);) {
    if (!word.empty()) words.push_back(word);
  }
  return words;
}

struct Chord {
  int root, bass;           // semitones above C
  std::vector<int> voices;  // four notes, from the lowest up
};

Chord Read(const std::string& symbol) {
  static const std::map<std::string, std::vector<int>> kinds{
      {"", {0, 4, 7}},      {"m", {0, 3, 7}},        {"m7", {0, 3, 7, 10}}, {"maj7", {0, 4, 7, 11}},
      {"7", {0, 4, 7, 10}}, {"7sus", {0, 5, 7, 10}}, {"6", {0, 4, 7, 9}},   {"add9", {0, 2, 4, 7}}};
  const Words parts = Split(symbol, '/');
  const auto kind = kinds.find(parts[0].substr(1));
  if (kind == kinds.end()) throw std::invalid_argument("no such chord: " + symbol);
  Chord chord;
  chord.root = NoteOf(parts[0].substr(0, 1) + "4") % kOctave;
  chord.bass = parts.size() > 1 ? NoteOf(parts[1] + "4") % kOctave : chord.root;
  for (const int step : kind->second) chord.voices.push_back((chord.root + step) % kOctave);
  std::ranges::sort(chord.voices);
  return chord;
}

// Arranges the chord's notes so that the hand moves as little as possible.
void Place(Chord& chord, const std::vector<int>& before) {
  const std::vector<int> classes = chord.voices;
  int least = std::numeric_limits<int>::max();
  for (std::size_t lowest = 0; lowest < classes.size(); ++lowest) {
    std::vector<int> voices;
    int from = kLowestVoice;
    for (std::size_t i = 0; i < 4; ++i) {
      const int wanted = classes[(lowest + i) % classes.size()];
      from += (wanted - from % kOctave + kOctave) % kOctave;
      voices.push_back(from++);
    }
    int way = 3 * std::abs(voices[0] - kHome);
    for (std::size_t i = 0; i < 4; ++i) {
      way += std::abs(voices[i] - (before.empty() ? kLowestVoice + 4 * static_cast<int>(i) : before[i]));
      if (i > 0 && voices[i] - voices[i - 1] == 1) way += kClash;
    }
    if (way >= least) continue;
    least = way;
    chord.voices = voices;
  }
}

class Performance {
 public:
  explicit Performance(const Song& song) : song_(song) {}

  std::vector<Tone> Play() {
    std::vector<int> before;
    for (const Passage& passage : song_.passages) {
      chords_.clear();
      for (const std::string& bar : Split(passage.chords)) {
        Words symbols = Split(bar, ',');
        if (symbols.size() == 1) symbols.push_back(symbols[0]);
        for (const std::string& symbol : symbols) {
          Place(chords_.emplace_back(Read(symbol)), before);
          before = chords_.back().voices;
        }
      }
      for (const Player& player : passage.players) Play(player, passage.loudness);
      bar_ += static_cast<int>(chords_.size() / 2);
    }
    return std::move(tones_);
  }

 private:
  int bars() const { return static_cast<int>(chords_.size() / 2); }
  std::size_t ChordAt(int eighth) const {
    return static_cast<std::size_t>(eighth / song_.eighths * 2 +
                                    (eighth % song_.eighths * 2 >= song_.eighths ? 1 : 0));
  }

  void Play(const Player& player, float loudness) {
    Words words;
    for (const std::string& bar : Split(player.text, '|')) {
      const Words eighths = Split(bar);
      if (eighths.empty()) continue;
      if (static_cast<int>(eighths.size()) != song_.eighths)
        throw std::invalid_argument("a bar of another length: " + bar);
      words.insert(words.end(), eighths.begin(), eighths.end());
    }
    const int last = bars() * song_.eighths;
    const auto word = [&](int at) -> const std::string& {
      return words[static_cast<std::size_t>(at) % words.size()];
    };
    std::string held;
    for (int i = 0; i < last; ++i) {
      // A held voice of a chord is struck again when the chord changes.
      const bool isChanged = word(i) == "_" && IsOfChord(held) && !IsSame(i, i - 1);
      if (word(i) != "_") held = word(i);
      if (held == "." || held.empty() || (word(i) == "_" && !isChanged)) continue;
      int end = i + 1;
      while (end < last && word(end) == "_" && (!IsOfChord(held) || IsSame(i, end))) ++end;
      Strike(player, held, i, end - i, loudness);
    }
  }

  static bool IsOfChord(const std::string& word) {
    return word.find_first_not_of("1234") == std::string::npos;
  }
  bool IsSame(int eighth, int other) const {
    return chords_[ChordAt(eighth)].voices == chords_[ChordAt(other)].voices;
  }

  void Strike(const Player& player, const std::string& word, int eighth, int length, float loudness) {
    const std::size_t at = ChordAt(eighth);
    const Chord& chord = chords_[at];
    float strength = StressOf(eighth) * (1 + .09f * Differs());
    Tone tone{.instrument = player.instrument,
              .frequency = player.instrument == Instrument::Triangle ? kTrianglePitch : kDrumPitch,
              .at = TimeOf(eighth) + .006 * Differs(),
              .seconds = length * song_.eighth * .97,
              .gain = player.gain * loudness,
              .pan = player.pan};
    const auto add = [&](int note) {
      if (note > 0) tone.frequency = FrequencyOf(note);
      tone.take = ++take_;
      tone.strength = std::clamp(strength * (1 + .05f * Differs()), .1f, 1.f);
      tones_.push_back(tone);
      tone.at += kStrum * (1 + .2 * Differs());
    };
    if (word == "x" || word == "X") {
      strength *= word == "x" ? .55f : 1;
      add(0);
    } else if (word == "R" || word == "V" || word == "N") {
      add(BassOf(word[0], chord, chords_[(at + 1) % chords_.size()]));
    } else if (IsOfChord(word)) {
      for (const char voice : word) add(chord.voices[static_cast<std::size_t>(voice - '1')]);
    } else {
      add(NoteOf(word));
    }
  }

  static int BassOf(char word, const Chord& chord, const Chord& next) {
    const auto low = [](int note) {
      return kLowestBass + (note - kLowestBass % kOctave + 2 * kOctave) % kOctave;
    };
    if (word == 'R') return low(chord.bass);
    if (word == 'V') return low(chord.root + 7);
    const int to = low(next.bass), from = low(chord.bass);
    // The bass approaches the next root by a step of the scale, from the side of the current root.
    static const std::vector<int> scale{0, 2, 4, 5, 7, 9, 11};
    int step = from < to ? to - 1 : to + 1;
    while (!std::ranges::binary_search(scale, step % kOctave)) step += from < to ? -1 : 1;
    return step;
  }

  // Returns how strongly a note is played: the first of a bar is stressed, notes between the beats are light,
  // and the loudness rises and falls over four bars.
  float StressOf(int eighth) const {
    const int inBar = eighth % song_.eighths;
    const float beat = inBar == 0 ? .96f : inBar % 2 == 0 ? .9f : .8f;
    const float phrase =
        static_cast<float>(eighth % (4 * song_.eighths)) / static_cast<float>(4 * song_.eighths);
    return beat * (.84f + .12f * std::sin(std::numbers::pi_v<float> * phrase));
  }
  double TimeOf(int eighth) const {
    constexpr double kSwing = .07;  // notes between the beats are a little late
    return (bar_ * song_.eighths + eighth + (eighth % 2 == 1 ? kSwing : 0)) * song_.eighth + .02;
  }
  float Differs() { return std::clamp(normal_(random_), -2.f, 2.f); }

  const Song& song_;
  std::vector<Chord> chords_;  // two chords for each bar
  std::vector<Tone> tones_;
  std::minstd_rand random_{7};
  std::normal_distribution<float> normal_;
  unsigned take_ = 0;
  int bar_ = 0;
};

}  // namespace

double Song::seconds() const {
  std::size_t bars = 0;
  for (const Passage& passage : passages) bars += Split(passage.chords).size();
  return static_cast<double>(bars) * eighths * eighth + pause;
}

std::vector<Tone> Perform(const Song& song) { return Performance(song).Play(); }

}  // namespace composer
