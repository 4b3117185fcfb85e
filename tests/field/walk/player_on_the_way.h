#pragma once

#include <memory>
#include <utility>

#include "engine/services/location.h"
#include "field/walk/kept_walk.h"
#include "framework/location/gps_manager.h"
#include "tests/field/city/square_town.h"

namespace field {

// A player whose device reports its position.
class PlayerOnTheWay : public SquareTown {
 protected:
  PlayerOnTheWay() {
    client.services.location =
        std::make_shared<engine::Location>(client.engine, std::make_unique<Device>(*this),
                                           client.services.folders.state, [this] { return now * 1000; });
    auto& gps = client.managers.Add<framework::GPSManager>();
    gps.takesFixes = true;
    gps.SetPermission(true);
    AddWalk();
    Frames(5);
    client.engine.Step(1);  // the device needs time to start reporting
  }
  void AddWalk() {
    map.keptWalk = client.managers.Add<KeptWalk>(map, game.work);
    map.keptWalk->SetEnabled(true);
    map.keptWalk->onTold.Add([this] {
      if (isReported) map.keptWalk->OnCounted(std::exchange(paintedLater, {}));
    });
  }

  // Returns the position according to the device, or nothing without a signal.
  virtual std::optional<engine::Fix> Position(std::int64_t time) {
    return engine::Fix{time, {35.68 + 1e-5 * double(time / 1000 - kNow), 139.76}};
  }

  std::vector<std::string> paintedLater;  // blocks that the server paints only with the report
  bool isReported = true;                 // if false, the report is lost

 private:
  struct Device : engine::FixSource {
    explicit Device(PlayerOnTheWay& owner) : player(owner) {}
    std::optional<engine::Fix> At(std::int64_t time) override { return player.Position(time); }
    PlayerOnTheWay& player;
  };
};

}  // namespace field
