#pragma once

#include <filesystem>
#include <map>
#include <set>

#include "field/effects/effect_player.h"
#include "framework/objects/singleton.h"

namespace field {

// Plays the effects of assets/effects/effects.tsv by name, each from a pool of its own. Nothing has to be
// loaded before. An unknown name shows nothing and is logged once. Every call may come while there is no
// manager.
class EffectManager : public framework::SingletonBehaviour<EffectManager> {
 public:
  using Player = engine::Ref<EffectPlayer>;

  // Plays until it is stopped: attached to a parent, or where a function says.
  static Player CreateEffect(std::string_view name, engine::Object& parent, const EffectPlace& place = {});
  static Player CreateEffect(std::string_view name, EffectPlayer::Updater updater);
  // Plays once at a place in the world.
  static void CreateEffectOneShot(std::string_view name, const EffectPlace& place);
  // Stops it, and lets go of it.
  static void DestroyEffect(Player& effect, bool force);

  // Reads the table anew: from then on effects look as it says. A table with a fault is logged, and the one
  // before stays.
  void Load(const std::filesystem::path& table);
  const EffectTable& table() const { return m_Table; }
  std::size_t idleCount() const;

  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;

 private:
  using Pool = std::vector<Player>;  // idle ones, the longest idle first

  static void DropDead(Pool& pool);
  EffectPlayer* Take(std::string_view name);
  void PutBack(const std::string& name, EffectPlayer& player);

  EffectTable m_Table;
  std::map<std::string, Pool, std::less<>> m_Pools;
  std::set<std::string, std::less<>> m_Unknown;  // names that have been logged
  int m_Edition = 0;                             // of the table
};

}  // namespace field
