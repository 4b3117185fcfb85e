#pragma once

#include <filesystem>
#include <map>
#include <set>

#include "engine/scene/object.h"
#include "field/effects/effect_player.h"

namespace field {

struct Map;

// Plays the effects of assets/effects/effects.tsv by name. Each effect has a separate pool, and nothing has
// to be loaded in advance. An unknown name shows nothing and is logged once.
class EffectManager : public engine::Component {
 public:
  explicit EffectManager(const Map& map) : map_(map) {}

  using Player = engine::Ref<EffectPlayer>;

  // Start an effect that plays until it is stopped, attached to a parent or at the place that a function
  // returns.
  Player CreateEffect(std::string_view name, engine::Object& parent, const EffectPlace& place = {});
  Player CreateEffect(std::string_view name, EffectPlayer::Updater updater);
  // Plays an effect once at a place in the world.
  void CreateEffectOneShot(std::string_view name, const EffectPlace& place);
  // Stops an effect and clears the reference. With `force`, its particles disappear immediately.
  static void DestroyEffect(Player& effect, bool force);

  // Loads the table of effects again. If it has an error, logs that and keeps the previous table.
  void Load(const std::filesystem::path& table);
  const EffectTable& table() const { return table_; }
  std::size_t idleCount() const;

  void OnCreate() override;
  void OnUpdate() override;

 private:
  using Pool = std::vector<Player>;  // idle players, the longest idle first

  static void DropDead(Pool& pool);
  EffectPlayer* Take(std::string_view name);
  void PutBack(const std::string& name, EffectPlayer& player);

  const Map& map_;
  EffectTable table_;
  std::map<std::string, Pool, std::less<>> pools_;
  std::set<std::string, std::less<>> unknown_;  // names that have been logged
  int edition_ = 0;  // number of loads of the table; players from earlier loads don't return to a pool
};

}  // namespace field
