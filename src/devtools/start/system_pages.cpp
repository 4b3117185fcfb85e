#include <fmt/format.h>

#include <algorithm>

#include "app/sound/sound_manager.h"
#include "devtools/start/pages.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_tree.h"
#include "field/environment/environment.h"
#include "field/world/map.h"
#include "save/data_versions.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "state/game/game.h"

namespace devtools {

namespace {

using field::Environment;

void PlayFieldMusic(const Tools& tools) {
  if (tools.map.environment)
    app::SoundManager::instance().Play(
        tools.map.environment->GetFieldBgmSoundId(tools.game.save.settings.fieldBGMSoundId));
}

void ReadCuesAgain(const Tools& tools) {
  app::SoundManager::instance().Release();
  app::SoundManager::instance().Initialize(tools.game.tables, "project.json", {"CueSheet_System"});
  app::SoundManager::instance().Install(tools.game.save.versions.soundVersion,
                                        [tools] { PlayFieldMusic(tools); });
}

// Simulates a slow machine by searching the whole scene repeatedly.
class Stress : public engine::Component {
 public:
  int count = 10;
  void OnUpdate() override {
    for (int i = 0; i < count; ++i) {
      for (const auto& root : engine::Engine::Current().roots()) (void)root->GetAllInChildren<Stress>(true);
    }
  }
};

// Returns the canvases that are drawn separately, in drawing order, including disabled ones.
std::vector<engine::Canvas*> Canvases() {
  std::vector<engine::Canvas*> canvases;
  for (const auto& root : engine::Engine::Current().roots())
    std::ranges::copy_if(root->GetAllInChildren<engine::Canvas>(), std::back_inserter(canvases),
                         &engine::Canvas::isApart);
  std::ranges::stable_sort(canvases, {}, &engine::Canvas::order);
  return canvases;
}

void ListCanvases(Page& page);

// Lists the graphics of a canvas from the lowest up, with their depth on the whole screen and within the
// canvas.
void ListGraphics(Page& page, const engine::Canvas& shown) {
  page.Clear();
  page.AddButton("All canvases", [&page] { ListCanvases(page); });
  std::string lines = shown.object().name;
  int depth = 0;
  for (const engine::Canvas* canvas : Canvases()) {
    int within = 0;
    for (const engine::Graphic* graphic : canvas->object().GetAllInChildren<engine::Graphic>()) {
      if (canvas == &shown) lines += fmt::format("\n{}, {}: {}", depth, within, graphic->object().name);
      ++depth;
      ++within;
    }
  }
  page.AddText(lines);
}

// Lists all canvases with their draw calls and a switch for each.
void ListCanvases(Page& page) {
  page.Clear();
  page.AddButton("Look again", [&page] { ListCanvases(page); });
  for (engine::Canvas* canvas : Canvases()) {
    if (canvas == page.object().GetInParents<engine::Canvas>()) continue;
    const std::string& name = canvas->object().name;
    const auto graphics = canvas->object().GetAllInChildren<engine::Graphic>().size();
    page.AddSwitch(fmt::format("{}\norder {}, {} graphics, {} draws", name, canvas->order, graphics,
                               canvas->tree().items().size()),
                   canvas->enabled(), [canvas = engine::Ref<engine::Canvas>(*canvas)](bool isOn) {
                     if (canvas) canvas->SetEnabled(isOn);
                   });
    if (graphics == 0) continue;
    page.AddButton("What is on " + name, [&page, canvas = engine::Ref<engine::Canvas>(*canvas)] {
      if (canvas) return ListGraphics(page, *canvas);
      ListCanvases(page);
    });
  }
}

}  // namespace

void AddSystemPages(const Tools& tools) {
  Page& sound = tools.menu.page("Sound");
  sound.AddButton("Play the music of the map", [tools] { PlayFieldMusic(tools); });
  sound.AddButton("Read the cues again", [tools] { ReadCuesAgain(tools); });

  Page& canvases = tools.menu.page("Canvases");
  canvases.AddButton("Look at those of now", [&canvases] { ListCanvases(canvases); });

  Page& load = tools.menu.page("Load");
  Stress& stress = tools.menu.object().Add<Stress>();
  stress.SetEnabled(false);
  load.AddSwitch("Keep the processor busy", false, [&stress](bool isOn) { stress.SetEnabled(isOn); });
  load.AddSlider("How much", {1, 500, 10},
                 [&stress](float count) { stress.count = static_cast<int>(count); });
}

}  // namespace devtools
