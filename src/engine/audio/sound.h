#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace engine {

// One sound as its file holds it (Ogg with Opus or Vorbis, FLAC or WAV), in memory and still encoded. Shared
// by the cue that names it and the voices that play it.
class Sound {
 public:
  // Throws std::runtime_error with the reason when the bytes are no playable sound.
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

// Decodes a sound from its start on, 16-bit samples with the channels in turn.
class SoundReader {
 public:
  explicit SoundReader(std::shared_ptr<const Sound> sound);
  ~SoundReader();
  SoundReader(SoundReader&&) noexcept;

  std::size_t Read(std::span<std::int16_t> samples);  // fewer than asked for: the sound is over
  void Rewind();

 private:
  friend class Sound;
  struct Decoder;
  std::shared_ptr<const Sound> sound_;
  std::unique_ptr<Decoder> decoder_;
};

}  // namespace engine
