#pragma once

#include <filesystem>
#include <map>
#include <set>

#include "engine/scene/object.h"
#include "field/effects/effect_player.h"

namespace field {

struct Map;

// Plays the effects of assets/effects/effects.tsv by name, each from a pool of its own. Nothing has to be
// loaded before. An unknown name shows nothing and is logged once.
class EffectManager : public engine::Component {
 public:
  explicit EffectManager(const Map& map) : map_(map) {}

  using Player = engine::Ref<EffectPlayer>;

  // Plays until it is stopped: attached to a parent, or where a function says.
  Player CreateEffect(std::string_view name, engine::Object& parent, const EffectPlace& place = {});
  Player CreateEffect(std::string_view name, EffectPlayer::Updater updater);
  // Plays once at a place in the world.
  void CreateEffectOneShot(std::string_view name, const EffectPlace& place);
  // Stops it, and lets go of it.
  static void DestroyEffect(Player& effect, bool force);

  // Reads the table anew: from then on effects look as it says. A table with a fault is logged, and the one
  // before stays.
  void Load(const std::filesystem::path& table);
  const EffectTable& table() const { return table_; }
  std::size_t idleCount() const;

  void OnCreate() override;
  void OnUpdate() override;

 private:
  using Pool = std::vector<Player>;  // idle ones, the longest idle first

  static void DropDead(Pool& pool);
  EffectPlayer* Take(std::string_view name);
  void PutBack(const std::string& name, EffectPlayer& player);

  const Map& map_;
  EffectTable table_;
  std::map<std::string, Pool, std::less<>> pools_;
  std::set<std::string, std::less<>> unknown_;  // names that have been logged
  int edition_ = 0;                             // of the table
};

}  // namespace field
