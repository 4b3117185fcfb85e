#pragma once

#include "engine/scene/component.h"
#include "masterdata/store/database.h"
#include "state/game/game_work.h"

namespace save {
struct PlayerSave;
}

namespace state {

// All that a game is played with: what the device keeps, the tables, and what the client knows of the player
// in this session. The wiring makes it before everything else; screens, windows and managers are given it, or
// the part that they need, when they are made.
class Game : public engine::Component {
 public:
  Game(save::PlayerSave& save, masterdata::DatabaseSources sources)
      : save(save), tables(std::move(sources)), work(tables, save) {}

  save::PlayerSave& save;
  masterdata::Database tables;
  GameWork work;

  void OnUpdate() override { work.Update(); }
};

}  // namespace state
