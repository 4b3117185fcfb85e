#include "devtools/gallery/stage.h"

#include <fmt/format.h>

#include <filesystem>

#include "app/resources/resource_loader.h"
#include "app/resources/texture_loader.h"
#include "devtools/gallery/backdrop.h"
#include "engine/canvas/canvas.h"
#include "engine/render/screen.h"
#include "engine/scene/catalogue.h"
#include "field/environment/environment.h"
#include "state/game/game.h"
#include "ui/roots/back_key.h"
#include "ui/roots/layers.h"
#include "ui/roots/ui_root.h"
#include "ui/text/localize_manager.h"
#include "ui/theme/night.h"
#include "ui/theme/parts.h"
#include "ui/widgets/hooks.h"
#include "wiring/wiring.h"

namespace devtools {

using namespace engine;
using ui::LocalizeManager;
using ui::UIRoot;

namespace {

constexpr glm::ivec2 kLargest{1600, 960};  // the largest size of a picture

const char* Offscreen() {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  return "gallery";
}

Services::Options ServiceOptions() {
  Services::Options options;
  options.app = "walkmap-gallery";
  options.version = "1.0.0.0";
  options.dataDir = std::filesystem::temp_directory_path() / "walkmap-gallery";
  return options;
}

}  // namespace

std::string Setting::Name() const {
  return fmt::format("{}x{}-{}-{}", size.x, size.y, language == "Japanese" ? "ja" : "en",
                     night ? "night" : "day");
}

std::string Say(const char* japanese, const char* english) {
  return LocalizeManager::instance()->m_Language == "Japanese" ? japanese : english;
}

Stage::Stage()
    : window_(Offscreen(), kLargest),
      renderer_(MakeGlRenderer()),
      drawer_(*renderer_),
      services_(engine_, ServiceOptions()) {
  wiring::AddMapShaders(*renderer_);
  app::Options options;
  options.tables = MASTERDATA_FOLDER;
  Catalogue::Current().SetAssets(options.assets);
  Object& first = Object::Create("Game");
  first.KeepAlive();
  auto& game = first.Add<state::Game>(save_, masterdata::DatabaseSources{tables_, tables_, [] { return 0; }});
  game.tables.LoadLocal();
  game.tables.LoadMasterData();
  wiring::ConnectLayers(options, game, map_);
  game_ = &game;
  ui::hooks.playSound = nullptr;
  Object::Create("Eye").Add<Camera>().background = {1, 1, 1, 1};
  ui::CreateLayers();
  Object::Create("Back key").Add<ui::BackKey>().SetEnabled(false);  // some screens look for this object
  Object& resources = Object::Create("Resources");
  resources.Add<app::ResourceLoader>();
  resources.Add<app::TextureLoader>();
  Instantiate("Texts", nullptr, [&](Object& o) { wiring::AddTexts(o, options, game); });
}

void Stage::Use(const Setting& setting) {
  setting_ = setting;
  LocalizeManager::instance()->m_Language = setting.language;
  LocalizeManager::instance()->Setup(setting.language);
}

Stage::Picture Stage::Take(const Exhibit& exhibit) {
  engine::Screen::SetSize(setting_.size);
  return Shoot([&] {
    auto& map = Object::Create("Map", UIRoot::FindRoot("Root Background")).Add<Backdrop>();
    map.rect().Fill();
    map.SetNight(setting_.night);
    ui::theme::night.share = setting_.night ? 1 : 0;
    field::Environment::localHour = [night = setting_.night] { return night ? 22 : 12; };
    exhibit.show();
  });
}

Stage::Picture Stage::TakeWords(const std::string& words, glm::ivec2 size) {
  engine::Screen::SetSize(size);
  return Shoot([&] {
    Object& line = Object::Create("Line");
    line.Add<Canvas>();
    Text& text = ui::theme::AddText(line, "Words", words, size.y * .7f);
    text.SetWrap(false);
    text.rect().Fill();
  });
}

Stage::Picture Stage::Shoot(const std::function<void()>& show) {
  engine_.Step(0);  // the canvases adopt the new screen size
  show();
  // Each step lasts longer than a tween, but the end of a tween may start another one, and so may a picture
  // that has been loaded.
  const auto& loader = *app::ResourceLoader::instance();
  for (int calm = 0; calm < 4; calm = loader.isLoading() ? 0 : calm + 1) engine_.Step(.5f);
  const Picture picture = renderer_->Read();
  Clear();
  return picture;
}

void Stage::Clear() {
  for (const auto& layer : UIRoot::instance()->roots()) DestroyChildren(*layer);
  if (Object* line = engine_.Find("Line")) Destroy(*line);
  engine_.Step(0);
}

}  // namespace devtools
