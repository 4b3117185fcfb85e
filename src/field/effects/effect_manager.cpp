#include "field/effects/effect_manager.h"

#include <spdlog/spdlog.h>

#include "engine/files/files.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/now.h"
#include "field/camera/place_of_map.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"

namespace field {

namespace {

constexpr double kKeptIdle = 30;  // seconds after which an idle player is destroyed

}  // namespace

void EffectManager::OnCreate() {
  Load(engine::Catalogue::Current().assets() / "effects/effects.tsv");
  object().Add<StaysOnMap>(map_);
  // Moves the effects in the world when its origin moves. Effects that are attached to an object move with
  // it.
  map_.centre->AddListenerOfReset(*this, [this](const glm::vec3& worldShift) {
    for (const auto& effect : object().children())
      effect->SetLocalPosition(effect->localPosition() + worldShift);
  });
}

void EffectManager::Load(const std::filesystem::path& table) {
  try {
    const auto text = engine::ReadFile(table);
    if (!text) throw std::runtime_error("can't be opened");
    table_ = ReadEffects(*text);
  } catch (const std::exception& error) {
    spdlog::error("effects: {}: {}", table.string(), error.what());
    return;
  }
  ++edition_;
  unknown_.clear();
  for (auto& [name, pool] : pools_) {
    DropDead(pool);
    for (Player& player : pool) engine::Destroy(player->object());
  }
  pools_.clear();
}

// Removes destroyed players from a pool. A player can be destroyed with the object it was attached to, even
// after its return to the pool.
void EffectManager::DropDead(Pool& pool) {
  std::erase_if(pool, [](const Player& player) { return !player; });
}

EffectPlayer* EffectManager::Take(std::string_view name) {
  if (const auto pool = pools_.find(name); pool != pools_.end()) {
    DropDead(pool->second);
    if (!pool->second.empty()) {
      EffectPlayer* player = pool->second.back().get();
      pool->second.pop_back();
      player->object().SetActive(true);
      return player;
    }
  }
  const auto parts = table_.find(name);
  if (parts == table_.end()) {
    if (unknown_.emplace(name).second) spdlog::error("there is no effect {}", name);
    return nullptr;
  }
  EffectPlayer& player = engine::Object::Create(parts->first, &object()).Add<EffectPlayer>();
  player.Build(parts->second, [self = engine::Ref<EffectManager>(*this), name = parts->first,
                               edition = edition_](EffectPlayer& ended) {
    if (self && self->edition_ == edition) return self->PutBack(name, ended);
    engine::Destroy(ended.object());
  });
  return &player;
}

void EffectManager::PutBack(const std::string& name, EffectPlayer& player) {
  player.object().SetActive(false);
  player.object().SetParent(&object());
  player.idleSince = engine::GameTime();
  pools_[name].emplace_back(player);
}

// Destroys players that have been idle for long. Players are taken from the end of a pool and destroyed from
// its front, so that the pool shrinks again after a burst of paints.
void EffectManager::OnUpdate() {
  for (auto pool = pools_.begin(); pool != pools_.end();) {
    Pool& idle = pool->second;
    DropDead(idle);
    if (!idle.empty() && engine::GameTime() - idle.front()->idleSince > kKeptIdle) {
      engine::Destroy(idle.front()->object());
      idle.erase(idle.begin());
    }
    pool = idle.empty() ? pools_.erase(pool) : std::next(pool);
  }
}

std::size_t EffectManager::idleCount() const {
  std::size_t count = 0;
  for (const auto& [name, pool] : pools_) count += pool.size();
  return count;
}

EffectManager::Player EffectManager::CreateEffect(std::string_view name, engine::Object& parent,
                                                  const EffectPlace& place) {
  EffectPlayer* player = Take(name);
  if (player == nullptr) return {};
  player->Play(parent, place, false);
  return *player;
}

EffectManager::Player EffectManager::CreateEffect(std::string_view name, EffectPlayer::Updater updater) {
  EffectPlayer* player = Take(name);
  if (player == nullptr) return {};
  player->Follow(object(), std::move(updater));
  return *player;
}

void EffectManager::CreateEffectOneShot(std::string_view name, const EffectPlace& place) {
  if (EffectPlayer* player = Take(name)) player->Play(object(), place, true);
}

void EffectManager::DestroyEffect(Player& effect, bool force) {
  if (effect) effect->Stop(force);
  effect = {};
}

}  // namespace field
