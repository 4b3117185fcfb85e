#include "field/effects/effect_player.h"

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/scene/maths.h"
#include "engine/scene/now.h"
#include "engine/text/colour.h"
#include "field/effects/effect_look.h"

namespace field {

using engine::ParticleSystem;

namespace {

void Describe(ParticleSystem& system, const EffectPart& part) {
  system.duration = part.duration;
  system.loop = part.loop;
  system.rate = part.rate;
  system.burst = part.burst;
  system.lifetime = part.lifetime;
  system.startSize = part.size;
  system.endSize = part.endSize;
  system.startColour = *engine::ParseColour(part.colour);
  system.endColour = *engine::ParseColour(part.endColour);
  system.radius = part.radius;
  system.velocity = {0, part.up, 0};
  system.spread = part.spread;
  system.acceleration = {0, -part.fall, 0};
  system.drag = part.drag;
  system.spin = part.spin;
  using enum ParticleSystem::Facing;
  system.facing = part.lies ? Up : part.stands ? Forward : Camera;
  system.staysBehind = part.stays;
  system.uv = *FindShape(part.shape);
  system.material = EffectMaterial(part.glow);
}

}  // namespace

glm::quat TurnToCamera(const glm::vec3& position) {
  const auto* camera = engine::Camera::Main();
  if (camera == nullptr) return {1, 0, 0, 0};
  const glm::vec3 way = camera->object().position() - position;
  return engine::LookRotation({way.x, 0, way.z});
}

void EffectPlayer::Build(const std::vector<EffectPart>& parts, std::function<void(EffectPlayer&)> onEnd) {
  onEnd_ = std::move(onEnd);
  bool loops = false;
  for (const EffectPart& part : parts) {
    engine::Object& object = engine::Object::Create(part.shape, &this->object());
    object.SetLocalPosition({0, part.height, 0});
    ParticleSystem& system = object.Add<ParticleSystem>();
    Describe(system, part);
    systems_.push_back(&system);
    loops |= part.loop;
    duration_ = std::max(duration_, part.duration);
  }
  if (loops) duration_ = 0;
}

void EffectPlayer::Play(engine::Object& parent, const EffectPlace& place, bool once) {
  object().SetParent(&parent);
  Put(place);
  updater_ = nullptr;
  ending_ = once;
  Start(place.layer);
}

void EffectPlayer::Follow(engine::Object& parent, Updater updater) {
  object().SetParent(&parent);
  const EffectPlace place = updater();
  Put(place);
  updater_ = std::move(updater);
  ending_ = false;
  Start(place.layer);
}

void EffectPlayer::Put(const EffectPlace& place) {
  object().SetLocalPosition(place.position);
  object().SetLocalRotation(place.rotation);
  object().SetLocalScale(place.scale);
}

void EffectPlayer::Start(int layer) {
  if (layer >= 0) object().SetLayerRecursively(layer);
  playing_ = true;
  startupTime_ = engine::GameTime();
  for (ParticleSystem* system : systems_) {
    system->StopAndClear();
    system->Play();
  }
}

void EffectPlayer::Stop(bool force) {
  if (force) return End();
  ending_ = true;
}

// Restarts the particles, which were hidden together with the effect's object.
void EffectPlayer::OnEnable() {
  if (playing_) Start(-1);
}

void EffectPlayer::OnLateUpdate() {
  if (!playing_) return;
  if (updater_) Put(updater_());
  if (!ending_ || engine::GameTime() < startupTime_ + duration_) return;
  bool alive = false;
  for (ParticleSystem* system : systems_) {
    system->StopEmitting();
    alive |= system->isAlive();
  }
  if (!alive) End();
}

void EffectPlayer::End() {
  if (!playing_) return;
  playing_ = false;
  updater_ = nullptr;
  onEnd_(*this);
}

}  // namespace field
