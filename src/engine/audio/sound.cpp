#include "engine/audio/sound.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace engine {

namespace {

constexpr double kLongest = 3600;  // seconds

// Lets libsndfile read a file from memory.
struct MemoryFile {
  const std::string& bytes;
  sf_count_t position = 0;

  static MemoryFile& Of(void* self) { return *static_cast<MemoryFile*>(self); }
  static SF_VIRTUAL_IO Functions() {
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* self) { return static_cast<sf_count_t>(Of(self).bytes.size()); };
    io.tell = [](void* self) { return Of(self).position; };
    io.write = [](const void*, sf_count_t, void*) -> sf_count_t { return 0; };
    io.seek = [](sf_count_t offset, int from, void* self) {
      MemoryFile& file = Of(self);
      const auto size = static_cast<sf_count_t>(file.bytes.size());
      const sf_count_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? file.position : size;
      return file.position = std::clamp<sf_count_t>(base + offset, 0, size);
    };
    io.read = [](void* to, sf_count_t count, void* self) {
      MemoryFile& file = Of(self);
      count = std::clamp<sf_count_t>(static_cast<sf_count_t>(file.bytes.size()) - file.position, 0, count);
      std::memcpy(to, file.bytes.data() + file.position, static_cast<std::size_t>(count));
      file.position += count;
      return count;
    };
    return io;
  }
};

}  // namespace

struct SoundReader::Decoder {
  explicit Decoder(const std::string& bytes) : memory{bytes} {
    file = sf_open_virtual(&functions, SFM_READ, &info, &memory);
    if (file == nullptr) throw std::runtime_error(sf_strerror(nullptr));
  }
  ~Decoder() { sf_close(file); }
  Decoder(const Decoder&) = delete;

  MemoryFile memory;
  SF_VIRTUAL_IO functions = MemoryFile::Functions();
  SF_INFO info{};
  SNDFILE* file = nullptr;
};

Sound::Sound(std::string file) : file_(std::move(file)) {
  const SF_INFO info = SoundReader::Decoder(file_).info;
  channels_ = info.channels;
  rate_ = info.samplerate;
  if (channels_ < 1 || channels_ > 2 || rate_ < 4000 || rate_ > 192000) {
    throw std::runtime_error("neither mono nor stereo, or of an unusual rate");
  }
  seconds_ = static_cast<double>(info.frames) / rate_;
  if (info.frames <= 0 || seconds_ > kLongest) throw std::runtime_error("empty or endless");
}

SoundReader::SoundReader(std::shared_ptr<const Sound> sound)
    : sound_(std::move(sound)), decoder_(std::make_unique<Decoder>(sound_->file())) {}
SoundReader::~SoundReader() = default;
SoundReader::SoundReader(SoundReader&&) noexcept = default;

std::size_t SoundReader::Read(std::span<std::int16_t> samples) {
  const sf_count_t read =
      sf_read_short(decoder_->file, samples.data(), static_cast<sf_count_t>(samples.size()));
  return static_cast<std::size_t>(std::max<sf_count_t>(read, 0));
}

void SoundReader::Rewind() { sf_seek(decoder_->file, 0, SEEK_SET); }

}  // namespace engine
