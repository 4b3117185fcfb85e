#include <al.h>
#include <alc.h>
#include <alext.h>
#include <fcntl.h>
#include <spdlog/spdlog.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <utility>
#include <vector>

#include "engine/audio/output.h"

namespace engine {

namespace {

constexpr double kStreamFrom = 8;     // seconds: longer sounds are decoded while they play
constexpr double kStreamPiece = 0.5;  // seconds of sound in each buffer of a stream's queue
constexpr std::size_t kStreamPieces = 4;

constexpr std::chrono::seconds kSearchEvery(2);  // between two searches for a device while there is none

ALenum Format(const Sound& sound) { return sound.channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

void Fill(ALuint buffer, const Sound& sound, std::span<const std::int16_t> samples) {
  alBufferData(buffer, Format(sound), samples.data(), static_cast<ALsizei>(samples.size_bytes()),
               sound.rate());
}

// A long sound, decoded piece by piece into a short queue of buffers.
class Stream {
 public:
  Stream(std::shared_ptr<const Sound> sound, bool loop, ALuint source)
      : sound_(sound), reader_(std::move(sound)), loop_(loop), source_(source) {
    alGenBuffers(static_cast<ALsizei>(buffers_.size()), buffers_.data());
    for (const ALuint buffer : buffers_) Queue(buffer);
  }
  ~Stream() {
    alSourceStop(source_);
    alSourcei(source_, AL_BUFFER, 0);
    alDeleteBuffers(static_cast<ALsizei>(buffers_.size()), buffers_.data());
  }
  Stream(const Stream&) = delete;

  void Update() {
    ALint played = 0;
    alGetSourcei(source_, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
      ALuint buffer;
      alSourceUnqueueBuffers(source_, 1, &buffer);
      Queue(buffer);
    }
  }
  bool over() const { return over_; }

 private:
  void Queue(ALuint buffer) {
    if (over_) return;
    samples_.resize(static_cast<std::size_t>(kStreamPiece * sound_->rate()) * sound_->channels());
    std::size_t filled = reader_.Read(samples_);
    while (loop_ && filled < samples_.size()) {  // continue at the beginning without a gap
      reader_.Rewind();
      const std::size_t more = reader_.Read(std::span(samples_).subspan(filled));
      if (more == 0) break;
      filled += more;
    }
    over_ = filled < samples_.size();
    if (filled == 0) return;
    Fill(buffer, *sound_, std::span(samples_).first(filled));
    alSourceQueueBuffers(source_, 1, &buffer);
  }

  std::shared_ptr<const Sound> sound_;
  SoundReader reader_;
  bool loop_;
  ALuint source_;
  std::array<ALuint, kStreamPieces> buffers_{};
  std::vector<std::int16_t> samples_;
  bool over_ = false;
};

// Silences standard error while it exists: on a machine without a sound card, sound libraries write a dozen
// lines there, where one line in the log is enough.
class QuietErrors {
 public:
  QuietErrors() : before_(dup(STDERR_FILENO)) {
    const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    if (before_ >= 0 && nowhere >= 0) dup2(nowhere, STDERR_FILENO);
    if (nowhere >= 0) close(nowhere);
  }
  ~QuietErrors() {
    if (before_ < 0) return;
    dup2(before_, STDERR_FILENO);
    close(before_);
  }
  QuietErrors(const QuietErrors&) = delete;

 private:
  int before_;
};

// Whether any sound system is running. The sound library chooses one only once, at its first call: if that
// came too early, the game would stay silent.
bool IsAnySystemRunning() {
  if (std::getenv("ALSOFT_DRIVERS") != nullptr || std::getenv("PULSE_SERVER") != nullptr) return true;
  const char* set = std::getenv("XDG_RUNTIME_DIR");
  const std::string own = set != nullptr ? set : "/run/user/" + std::to_string(getuid());
  const std::string places[] = {own + "/pulse/native", own + "/pipewire-0", "/run/pulse/native",
                                "/proc/asound/card0", "/dev/dsp"};
  std::error_code none;
  return std::ranges::any_of(places, [&](const auto& place) { return std::filesystem::exists(place, none); });
}

ALCdevice* OpenDevice() {
  if (!IsAnySystemRunning()) return nullptr;
  const QuietErrors quiet;
  return alcOpenDevice(nullptr);
}

class SoundCard final : public AudioOutput {
 public:
  SoundCard() {
    if (!Open()) spdlog::warn("no sound card: the game is silent until there is one");
  }
  ~SoundCard() override { Close(); }

  Voice Start(std::shared_ptr<const Sound> sound, bool loop, const VoiceMix& mix) override {
    if (device_ == nullptr) return 0;
    alGetError();
    ALuint source;
    alGenSources(1, &source);
    if (alGetError() != AL_NO_ERROR) return 0;  // the card can't play any more sounds
    VoiceState& voice = voices_[++last_];
    voice.source = source;
    if (sound->seconds() > kStreamFrom) {
      voice.stream = std::make_unique<Stream>(sound, loop, source);
    } else {
      voice.sound = sound;
      alSourcei(source, AL_BUFFER, static_cast<ALint>(BufferOf(sound)));
      alSourcei(source, AL_LOOPING, loop);
    }
    Mix(source, mix);
    alSourcePlay(source);
    return last_;
  }

  void Change(Voice voice, const VoiceMix& mix) override {
    if (const auto found = voices_.find(voice); found != voices_.end()) Mix(found->second.source, mix);
  }

  void Pause(Voice voice, bool paused) override {
    const auto found = voices_.find(voice);
    if (found == voices_.end()) return;
    found->second.paused = paused;
    ALint state;
    alGetSourcei(found->second.source, AL_SOURCE_STATE, &state);
    if (paused) alSourcePause(found->second.source);
    if (!paused && state == AL_PAUSED) alSourcePlay(found->second.source);
  }

  void Stop(Voice voice) override {
    const auto found = voices_.find(voice);
    if (found == voices_.end()) return;
    found->second.stream.reset();
    alDeleteSources(1, &found->second.source);
    voices_.erase(found);
  }

  void SetListener(const glm::vec3& position, const glm::vec3& forward, const glm::vec3& up) override {
    const ALfloat axes[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListener3f(AL_POSITION, position.x, position.y, -position.z);
    alListenerfv(AL_ORIENTATION, axes);
  }

  bool Update() override {
    if (device_ == nullptr) return !Search();
    if (!IsConnected()) {
      spdlog::warn("the sound card has gone");
      Close();
      return !Search();
    }
    UpdateVoices();
    return true;
  }

 private:
  struct VoiceState {
    ALuint source = 0;
    std::shared_ptr<const Sound> sound;  // keeps the sound's buffer alive
    std::unique_ptr<Stream> stream;
    bool paused = false;
  };

  bool Open() {
    searched_ = std::chrono::steady_clock::now();
    device_ = OpenDevice();
    context_ = device_ != nullptr ? alcCreateContext(device_, nullptr) : nullptr;
    if (context_ == nullptr || !alcMakeContextCurrent(context_)) {
      Close();
      return false;
    }
    alDistanceModel(AL_NONE);  // loudness doesn't depend on the camera's height
    return true;
  }

  void Close() {
    while (!voices_.empty()) Stop(voices_.begin()->first);
    for (const auto& [sound, buffer] : buffers_) alDeleteBuffers(1, &buffer);
    buffers_.clear();
    alcMakeContextCurrent(nullptr);
    if (context_ != nullptr) alcDestroyContext(std::exchange(context_, nullptr));
    if (device_ != nullptr) alcCloseDevice(std::exchange(device_, nullptr));
  }

  bool Search() {
    if (std::chrono::steady_clock::now() - searched_ < kSearchEvery || !Open()) return false;
    spdlog::info("there is a sound card now");
    return true;
  }

  bool IsConnected() const {
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(device_, ALC_CONNECTED, 1, &connected);
    return connected != ALC_FALSE;
  }

  void UpdateVoices() {
    for (auto it = voices_.begin(); it != voices_.end();) {
      const Voice id = it->first;
      VoiceState& voice = it->second;
      ++it;
      if (voice.paused) continue;
      if (voice.stream) voice.stream->Update();
      ALint state;
      alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
      if (state != AL_STOPPED) continue;
      if (voice.stream && !voice.stream->over()) {
        alSourcePlay(voice.source);  // the queue ran empty during a long frame
      } else {
        Stop(id);
      }
    }
    std::erase_if(buffers_, [](const auto& entry) {
      if (!entry.first.expired()) return false;
      alDeleteBuffers(1, &entry.second);
      return true;
    });
  }

  // Applies a mix to a source. z changes its sign, because the world is left-handed and the card's space
  // right-handed.
  static void Mix(ALuint source, const VoiceMix& mix) {
    const glm::vec3 place = mix.position.value_or(glm::vec3(0));
    alSourcef(source, AL_GAIN, mix.gain);
    alSourcei(source, AL_SOURCE_RELATIVE, !mix.position);
    alSource3f(source, AL_POSITION, place.x, place.y, -place.z);
  }

  ALuint BufferOf(const std::shared_ptr<const Sound>& sound) {
    const auto found = buffers_.find(sound);
    if (found != buffers_.end()) return found->second;
    const auto count = static_cast<std::size_t>(sound->seconds() * sound->rate() + 1) * sound->channels();
    std::vector<std::int16_t> samples(count);
    samples.resize(SoundReader(sound).Read(samples));
    ALuint buffer;
    alGenBuffers(1, &buffer);
    Fill(buffer, *sound, samples);
    buffers_.emplace(sound, buffer);
    return buffer;
  }

  ALCdevice* device_ = nullptr;
  ALCcontext* context_ = nullptr;
  std::chrono::steady_clock::time_point searched_;
  std::map<Voice, VoiceState> voices_;
  std::map<std::weak_ptr<const Sound>, ALuint, std::owner_less<>> buffers_;  // decoded short sounds
  Voice last_ = 0;
};

}  // namespace

std::unique_ptr<AudioOutput> OpenSoundCard() { return std::make_unique<SoundCard>(); }

}  // namespace engine
