#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace engine {

// An encoded sound file in memory (Ogg with Opus or Vorbis, FLAC or WAV). It is shared by its cue and the
// voices that play it.
class Sound {
 public:
  // Throws std::runtime_error with the reason when the bytes aren't a playable sound.
  explicit Sound(std::string file);

  const std::string& file() const { return file_; }
  int channels() const { return channels_; }
  int rate() const { return rate_; }
  double seconds() const { return seconds_; }

 private:
  std::string file_;
  int channels_ = 0, rate_ = 0;
  double seconds_ = 0;
};

// Decodes a sound from its start into 16-bit samples with interleaved channels.
class SoundReader {
 public:
  explicit SoundReader(std::shared_ptr<const Sound> sound);
  ~SoundReader();
  SoundReader(SoundReader&&) noexcept;

  std::size_t Read(std::span<std::int16_t> samples);  // returns fewer than asked for at the end of the sound
  void Rewind();

 private:
  friend class Sound;
  struct Decoder;
  std::shared_ptr<const Sound> sound_;
  std::unique_ptr<Decoder> decoder_;
};

}  // namespace engine
