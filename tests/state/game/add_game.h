#pragma once

#include "engine/scene/object.h"
#include "save/player_save.h"
#include "state/game/game.h"

// Creates a game with tables but without a player. It exists as long as the engine.
inline state::Game& AddGame(save::PlayerSave& save, masterdata::DatabaseSources sources) {
  auto& game = engine::Object::Create("Game").Add<state::Game>(save, std::move(sources));
  game.tables.LoadLocal();
  game.tables.LoadMasterData();
  game.work.InitializeWork();
  return game;
}
inline state::Game& AddGame(masterdata::DatabaseSources sources) {
  struct Owner : engine::Component {
    save::PlayerSave save;
  };
  return AddGame(engine::Object::Create("Save").Add<Owner>().save, std::move(sources));
}
