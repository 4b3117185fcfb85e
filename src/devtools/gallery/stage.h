#pragma once

#include <memory>
#include <string>

#include "devtools/gallery/exhibits.h"
#include "engine/canvas/ui.h"
#include "engine/input/input.h"
#include "engine/render/scene_drawer.h"
#include "engine/render/window.h"
#include "engine/services/services.h"
#include "field/world/map.h"
#include "masterdata/store/folder_source.h"
#include "save/player_save.h"

namespace state {
class Game;
}

namespace devtools {

// The size, language and time of day of a picture.
struct Setting {
  glm::ivec2 size;
  std::string language;  // a language of LocalizeManager
  bool night;
  std::string Name() const;
};

// The game's interface without the game: layers, texts and templates, drawn without a display.
class Stage {
 public:
  using Picture = std::shared_ptr<engine::Texture>;

  Stage();
  state::Game& game() { return *game_; }
  void Use(const Setting& setting);
  Picture Take(const Exhibit& exhibit);
  // Draws one line of dark text on white.
  Picture TakeWords(const std::string& words, glm::ivec2 size);

 private:
  Picture Shoot(const std::function<void()>& show);
  void Clear();

  masterdata::FolderSource tables_{MASTERDATA_FOLDER};
  save::PlayerSave save_;
  field::Map map_;  // stays empty: a picture of a map is shown instead
  engine::Engine engine_;
  engine::Window window_;
  std::unique_ptr<engine::Renderer> renderer_;
  engine::SceneDrawer drawer_;
  engine::Input input_{engine_};  // windows ask it for keys
  engine::Ui ui_;
  engine::Services services_;
  state::Game* game_ = nullptr;
  Setting setting_;
};

// Returns the text in the language of the current picture.
std::string Say(const char* japanese, const char* english);

}  // namespace devtools
