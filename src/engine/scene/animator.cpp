#include "engine/scene/animator.h"

#include <algorithm>
#include <cmath>

namespace engine {

std::uint32_t Animator::StateId(std::string_view state) {
  std::uint32_t hash = 2166136261u;  // the hash function FNV-1a
  for (const unsigned char c : state) hash = (hash ^ c) * 16777619u;
  return hash;
}

std::uint32_t Animator::stateId() const { return isInitialized() ? StateId(plan_->clips[clip_].state) : 0; }

void Animator::OnCreate() {
  if (plan_ != nullptr) values_ = plan_->parameters;
}

void Animator::Set(std::string_view name, AnimatorPlan::Value value) {
  const auto found = values_.find(name);
  if (found != values_.end() && found->second.index() == value.index()) found->second = value;
}

void Animator::SetTrigger(std::string_view name) {
  const auto found = values_.find(name);
  if (found == values_.end() || !std::holds_alternative<bool>(found->second)) return;
  found->second = true;
  if (std::ranges::find(triggers_, name) == triggers_.end()) triggers_.emplace_back(name);
}

void Animator::ResetTrigger(std::string_view name) {
  if (std::erase(triggers_, name) > 0) SetBool(name, false);
}

float Animator::GetFloat(std::string_view name) const {
  const auto found = values_.find(name);
  const float* value = found != values_.end() ? std::get_if<float>(&found->second) : nullptr;
  return value != nullptr ? *value : 0;
}

bool Animator::GetBool(std::string_view name) const {
  const auto found = values_.find(name);
  const bool* value = found != values_.end() ? std::get_if<bool>(&found->second) : nullptr;
  return value != nullptr && *value;
}

void Animator::Play(std::string_view state, float normalisedTime) {
  if (!isInitialized()) return;
  const auto found = std::ranges::find(plan_->clips, state, &AnimatorPlan::Clip::state);
  if (found != plan_->clips.end()) Enter(found - plan_->clips.begin(), normalisedTime * found->length);
}

void Animator::Enter(std::size_t clip, float time) {
  clip_ = clip;
  time_ = time;
}

bool Animator::Follow(bool ended) {
  const std::string& state = plan_->clips[clip_].state;
  for (const auto& change : plan_->changes) {
    if (!change.from.empty() && change.from != state) continue;
    if (change.parameter.empty() ? !ended : !GetBool(change.parameter)) continue;
    const bool isTrigger = std::ranges::find(triggers_, change.parameter) != triggers_.end();
    if (change.to == state && !isTrigger) continue;  // a bool that stays true doesn't restart its state
    ResetTrigger(change.parameter);
    Play(change.to);
    return true;
  }
  return false;
}

void Animator::OnAnimate() {
  if (!isInitialized()) return;
  time_ += Engine::Current().clock().delta * speed;
  const AnimatorPlan::Clip* clip = &plan_->clips[clip_];
  const bool ended = time_ >= clip->length;
  if (ended) {
    const float before = time_ - Engine::Current().clock().delta * speed;
    if (clip->onEnd && (clip->loop || before < clip->length)) clip->onEnd(object());
    time_ = clip->loop && clip->length > 0 ? std::fmod(time_, clip->length) : clip->length;
  }
  if (Follow(ended)) clip = &plan_->clips[clip_];
  if (clip->pose) clip->pose(object(), time_);
}

}  // namespace engine
