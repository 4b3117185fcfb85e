#pragma once

#include <set>
#include <vector>

#include "field/entities/things/thing_manager.h"

namespace masterdata {
class Database;
struct MonsterData;
}  // namespace masterdata
namespace network::records::Spots {
struct DynamicSpot;
}

namespace field {

// Shows the spots that the server has reported in its last answer to the speed check. For now these are
// animals, which jump when tapped.
class DynamicSpotObjectManager : public ThingManager<> {
 public:
  using DynamicSpot = network::records::Spots::DynamicSpot;

  DynamicSpotObjectManager(const Map& map, const masterdata::Database& tables)
      : ThingManager(map), tables_(tables) {}

  // Replaces the spots. Those of a kind that the master data doesn't contain are left out.
  void Sync(const std::vector<DynamicSpot>& spots);

  // Dynamic spots are visible only on the street.
  void SetDisplayMode(DisplayMode displayMode) override {
    ThingManager::SetDisplayMode(displayMode == DisplayMode::Display3D ? displayMode : DisplayMode::Off);
  }
  void OnStart() override;

 protected:
  int GetParkedCapacity() const override { return 32; }
  std::string GetName() const override { return "DynamicSpotObject"; }

 private:
  void Show(const std::string& uniqId, const DynamicSpot& spot, const masterdata::MonsterData& monster);

  const masterdata::Database& tables_;
  std::set<std::string> refused_;  // ids of left-out spots that have been logged
};

}  // namespace field
