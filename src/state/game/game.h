#pragma once

#include "engine/scene/component.h"
#include "masterdata/store/database.h"
#include "state/game/game_work.h"

namespace save {
struct PlayerSave;
}

namespace state {

// Everything that a game needs: the save on the device, the tables, and what the client knows about the
// player in this session. It is created before everything else. Screens, windows and managers receive it, or
// the part that they need, when they are created.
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
