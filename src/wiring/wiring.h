#pragma once

#include "app/platform/options.h"
#include "engine/render/renderer.h"
#include "network/request/hooks.h"

namespace wiring {

// The one place where the layers are joined: fills the hooks by which lower folders reach higher ones, and
// puts the templates of all screens and windows into the catalogue. Once, before the first scene.
void ConnectLayers(const app::Options& options);
// The map's part of it.
void ConnectField();
// The shaders of the map; once, after the renderer was made.
void AddMapShaders(engine::Renderer& renderer);
// Where the player's character stands. The server judges every action on the map by it.
network::Hooks::Location LocationOfPlayer();

// The objects that live as long as the program. The last of them asks for the first screen.
void BuildFirstScene(const app::Options& options);

}  // namespace wiring
