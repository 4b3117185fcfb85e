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
// Starts the game: creates its state, joins the layers, and builds the objects that live as long as the
// program. The last of them requests the first screen. Call this once, after the platform was created; `save`
// must outlive the game.
Started Start(const app::Options& options, save::PlayerSave& save);

// Joins the layers: sets the hooks through which lower folders reach higher ones, until the game ends, and
// registers the templates of all screens and windows. This is the only place that does so.
void ConnectLayers(const app::Options& options, state::Game& game, field::Map& map);
// Registers the shaders of the map. Called once, after the renderer was created.
void AddMapShaders(engine::Renderer& renderer);
// Returns the position of the player's character, by which the server judges every action on the map.
network::Hooks::Location LocationOfPlayer(const field::Map& map);

// Adds the game's texts, which can contain values of the tables and the player's name.
ui::LocalizeManager& AddTexts(engine::Object& object, const app::Options& options, state::Game& game);

void BuildFirstScene(const app::Options& options, state::Game& game, const field::Map& map);

}  // namespace wiring
