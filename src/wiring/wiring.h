#pragma once

#include "app/platform/options.h"
#include "engine/render/renderer.h"
#include "network/request/hooks.h"
#include "ui/text/localize_manager.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}
namespace save {
struct PlayerSave;
}

namespace wiring {

struct Started {
  state::Game& game;
  const field::Map& map;
};
// Starts the game: makes what it is played with, joins the layers, and builds the objects that live as long
// as the program. The last of them asks for the first screen. Once, on a platform that is there; the save
// outlives all of it.
Started Start(const app::Options& options, save::PlayerSave& save);

// The one place where the layers are joined: fills the hooks by which lower folders reach higher ones, and
// puts the templates of all screens and windows into the catalogue.
void ConnectLayers(const app::Options& options, state::Game& game, field::Map& map);
// The shaders of the map; once, after the renderer was made.
void AddMapShaders(engine::Renderer& renderer);
// Where the player's character stands. The server judges every action on the map by it.
network::Hooks::Location LocationOfPlayer(const field::Map& map);

// The game's texts, which know its tables and the player's name.
ui::LocalizeManager& AddTexts(engine::Object& object, const app::Options& options, state::Game& game);

void BuildFirstScene(const app::Options& options, state::Game& game, const field::Map& map);

}  // namespace wiring
