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

// Shows what the last speed report has met on the way, and nothing else:
// animals so far. Who taps one sees it jump.
class DynamicSpotObjectManager : public ThingManager<> {
 public:
  using DynamicSpot = network::records::Spots::DynamicSpot;

  DynamicSpotObjectManager(const Map& map, const masterdata::Database& tables)
      : ThingManager(map), tables_(tables) {}

  // A spot of a kind that the master data doesn't know is left out.
  void Sync(const std::vector<DynamicSpot>& spots);

  // They are seen on the street alone.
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
  std::set<std::string> refused_;  // said once
};

}  // namespace field
