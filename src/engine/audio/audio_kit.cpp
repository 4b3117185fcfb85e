#include "engine/audio/audio_kit.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

#include "engine/audio/sound_source.h"
#include "engine/scene/engine.h"
#include "engine/scene/object.h"

namespace engine {

namespace {

AudioKit* current = nullptr;

constexpr int kHalfASecond = 500;
constexpr float kPauseFade = .2f;                     // seconds
constexpr float kBehindFanfare = .35f;                // factor for the music's volume during a fanfare
constexpr float kStepBack = .15f, kStepForth = 1.2f;  // seconds to lower the music, and to restore it

float FadeSpeed(int milliseconds) {
  if (milliseconds < 0) milliseconds = kHalfASecond;
  return 1000.f / static_cast<float>(std::max(milliseconds, 1));
}

// Moves a value between 0 and 1 towards `to`. The way from 0 to 1 takes `time` seconds.
void Slide(float& share, float to, double seconds, float time) {
  const float step = static_cast<float>(seconds) / time;
  share = std::clamp(to, share - step, share + step);
}

}  // namespace

AudioKit::AudioKit(Engine& engine, std::unique_ptr<AudioOutput> output)
    : updating_(engine.At(Moment::End, [this, &engine] { Update(engine.clock().unscaledDelta); })),
      output_(std::move(output)) {
  current = this;
}

AudioKit::~AudioKit() {
  if (current == this) current = nullptr;
}

AudioKit& AudioKit::Current() {
  if (current == nullptr) throw std::logic_error("no audio kit");
  return *current;
}

// ---- Project and categories

bool AudioKit::RegisterProject(std::string_view path, const Binder* binder) {
  const auto file = (binder != nullptr ? *binder : files_).Read(path);
  try {
    if (!file) throw std::runtime_error("not found");
    std::vector<AudioCategory> categories;
    const auto project = nlohmann::json::parse(*file);
    for (const auto& row : project.at("categories")) {
      auto name = row.at("name").get<std::string>();
      const auto set = volumes_.find(name);
      const float volume = set != volumes_.end() ? set->second : row.value("volume", 1.f);
      categories.push_back({static_cast<std::uint16_t>(categories.size()), std::move(name), volume});
    }
    categories_ = std::move(categories);
    return true;
  } catch (const std::exception& e) {
    spdlog::error("sound project {}: {}", path, e.what());
    return false;
  }
}

const AudioCategory* AudioKit::FindCategory(std::string_view name) const {
  const auto found = std::ranges::find(categories_, name, &AudioCategory::name);
  return found != categories_.end() ? &*found : nullptr;
}

void AudioKit::SetCategoryVolume(std::string_view name, float volume) {
  volumes_.insert_or_assign(std::string(name), volume);
  const auto found = std::ranges::find(categories_, name, &AudioCategory::name);
  if (found != categories_.end()) found->volume = volume;
}

float AudioKit::CategoryVolume(std::string_view name) const {
  const AudioCategory* category = FindCategory(name);
  return category != nullptr ? category->volume : 0;
}

// ---- Cue sheets

bool AudioKit::AddCueSheet(const std::string& name, std::string_view description, std::string_view sounds,
                           const Binder* binder) {
  const Binder& from = binder != nullptr ? *binder : files_;
  const auto text = from.Read(description);
  const auto bytes = from.Read(sounds);
  try {
    if (!text || !bytes) throw std::runtime_error("not found");
    sheets_.insert_or_assign(name, CueSheet(name, *text, *bytes));
    return true;
  } catch (const std::exception& e) {
    spdlog::error("cue sheet {}: {}", name, e.what());
    return false;
  }
}

void AudioKit::RemoveCueSheet(std::string_view name) {
  if (const auto found = sheets_.find(name); found != sheets_.end()) sheets_.erase(found);
}

std::optional<std::vector<std::uint16_t>> AudioKit::CueCategories(std::string_view sheet,
                                                                  std::string_view cue) const {
  const auto found = sheets_.find(sheet);
  if (found == sheets_.end()) return std::nullopt;
  std::vector<std::uint16_t> ids;
  const auto& cues = found->second.cues();
  if (const auto entry = cues.find(cue); entry != cues.end()) {
    for (const std::string& name : entry->second.categories) {
      if (const AudioCategory* category = FindCategory(name)) ids.push_back(category->id);
    }
  }
  return ids;
}

// ---- Playbacks

PlaybackId AudioKit::Play(SoundSource& source, const std::string& name) {
  const auto fader = source.fader;
  if (fader) {
    for (Playback& p : playbacks_) {
      if (p.source == &source) Leave(p, fader->fadeOut, fader->fadeOutDelay);
    }
  }

  Playback playback{};
  playback.id = ++last_;
  playback.source = source;
  playback.position = -source.startTime / 1000.;
  const auto sheet = sheets_.find(source.cueSheet);
  if (Cue* cue = sheet != sheets_.end() ? sheet->second.Find(name) : nullptr) {
    const auto wait = TakeTurn(*cue);
    if (!wait) return last_;
    playback.position -= *wait;
    if (!cue->sounds.empty()) playback.sound = cue->sounds[cue->next++ % cue->sounds.size()];
    playback.categories = cue->categories;
    playback.volume = cue->volume;
    playback.loop = cue->loop;
    playback.leads = cue->leads;
    playback.isOfMany = cue->apart > 0;
    if (playback.isOfMany) playback.volume *= std::pow(1 + CountMany(), -.6f);
  } else {
    spdlog::warn("no cue {} in the loaded sheet {}", name, source.cueSheet);
  }
  if (!playback.loop && (paused_ || source.paused())) return last_;
  if (fader) {
    playback.position -= fader->fadeInDelay / 1000.;
    if (fader->fadeIn != 0) {
      playback.fade = 0;
      playback.fadePerSecond = FadeSpeed(fader->fadeIn);
    }
  }
  playbacks_.push_back(std::move(playback));
  Advance(playbacks_.back(), 0);
  return last_;
}

// Returns the seconds until a cue begins, or nullopt to skip it. Of many starts in quick succession, only the
// first, second, fourth, eighth … are heard, so that the sound grows gently with their number.
std::optional<double> AudioKit::TakeTurn(Cue& cue) const {
  if (cue.apart <= 0) return 0;
  if (now_ >= cue.freeAt) {
    cue.starts = 0;
    cue.freeAt = now_;
  }
  if (!std::has_single_bit(++cue.starts)) return std::nullopt;
  return std::exchange(cue.freeAt, cue.freeAt + cue.apart) - now_;
}

// Counts the playbacks with `isOfMany` that have just begun or are still waiting to begin.
float AudioKit::CountMany() const {
  constexpr double kMoment = .4;  // seconds for which a playback has "just begun"
  return static_cast<float>(std::ranges::count_if(
      playbacks_, [](const Playback& p) { return p.isOfMany && p.position < kMoment; }));
}

void AudioKit::Leave(Playback& playback, int fadeMs, int delayMs) {
  if (playback.leaving) return;
  playback.leaving = true;
  playback.fadePerSecond = -FadeSpeed(fadeMs);
  playback.fadeAfter = delayMs / 1000.;
}

VoiceMix AudioKit::MixOf(const Playback& playback) const {
  const SoundSource& source = *playback.source;
  VoiceMix mix{playback.volume * source.volume * playback.fade * presence_, std::nullopt};
  if (playback.loop) mix.gain *= music_;
  for (const std::string& name : playback.categories) {
    if (const AudioCategory* category = FindCategory(name)) mix.gain *= category->volume;
  }
  if (source.positioned) mix.position = source.object().position();
  return mix;
}

bool AudioKit::Advance(Playback& p, double seconds) {
  if (!p.source || !p.sound) return false;
  const bool paused = presence_ <= 0 || (paused_ && !p.started) || p.paused || p.source->paused();
  if (!paused) {
    p.position += seconds;
    if (!p.loop && p.position >= p.sound->seconds()) {
      p.voice = 0;  // the sound card plays the rest by itself
      return false;
    }
    if (p.started) {
      const double fading = std::max(0., seconds - p.fadeAfter);
      p.fadeAfter = std::max(0., p.fadeAfter - seconds);
      p.fade = std::clamp(p.fade + p.fadePerSecond * static_cast<float>(fading), 0.f, 1.f);
    }
  }
  if (p.leaving && (p.fade <= 0 || !p.started || paused)) return false;

  const VoiceMix mix = MixOf(p);
  if (!p.started && !paused && p.position >= 0) {
    p.started = true;
    p.voice = output_->Start(p.sound, p.loop, mix);
  } else if (p.voice != 0 && mix != p.mix) {
    output_->Change(p.voice, mix);
  }
  p.mix = mix;
  if (p.voice != 0 && paused != p.voicePaused) output_->Pause(p.voice, p.voicePaused = paused);
  return true;
}

void AudioKit::Update(double seconds) {
  now_ += seconds;
  Slide(presence_, paused_ ? 0 : 1, seconds, kPauseFade);
  const bool isLed =
      std::ranges::any_of(playbacks_, [](const Playback& p) { return p.leads && p.mix.gain > 0; });
  Slide(music_, isLed ? kBehindFanfare : 1, seconds, isLed ? kStepBack : kStepForth);
  std::erase_if(playbacks_, [&](Playback& p) {
    if (Advance(p, seconds)) return false;
    if (p.voice != 0) output_->Stop(p.voice);
    return true;
  });
  if (output_->Update()) return;
  // The sound device has changed: short sounds are over, and looping ones start again on the new device.
  for (Playback& p : playbacks_) {
    if (p.loop) p.started = p.voicePaused = false;
    p.voice = 0;
  }
}

AudioKit::Playback* AudioKit::Find(PlaybackId id) {
  const auto found = std::ranges::find(playbacks_, id, &Playback::id);
  return found != playbacks_.end() ? &*found : nullptr;
}

PlaybackStatus AudioKit::StatusOf(PlaybackId id) const {
  const auto found = std::ranges::find(playbacks_, id, &Playback::id);
  if (found == playbacks_.end() || found->leaving) return PlaybackStatus::Removed;
  return found->started ? PlaybackStatus::Playing : PlaybackStatus::Prep;
}

void AudioKit::Stop(PlaybackId id) {
  std::erase_if(playbacks_, [&](const Playback& p) {
    if (p.id != id) return false;
    if (p.voice != 0) output_->Stop(p.voice);
    return true;
  });
}

void AudioKit::Pause(PlaybackId id, bool paused) {
  if (Playback* playback = Find(id)) playback->paused = paused;
}

void AudioKit::SetListener(const glm::vec3& position, const glm::vec3& forward, const glm::vec3& up) {
  output_->SetListener(position, forward, up);
}

// ---- Sources

void SoundSource::Stop() {
  for (AudioKit::Playback& p : kit_.playbacks_) {
    if (p.source == this) kit_.Leave(p, fader ? fader->fadeOut : 0, fader ? fader->fadeOutDelay : 0);
  }
}

SoundSource::Status SoundSource::status() const {
  Status status = Status::Stop;
  for (const AudioKit::Playback& p : kit_.playbacks_) {
    if (p.source != this || p.leaving) continue;
    if (p.started) return Status::Playing;
    status = Status::Prep;
  }
  return status;
}

}  // namespace engine
