#include <spdlog/spdlog.h>

#include "app/flow/sequence_manager.h"
#include "app/flow/sequence_setting.h"
#include "devtools/start/pages.h"
#include "devtools/viewers/viewers.h"
#include "state/game/game.h"

namespace devtools {

using app::SequenceManager;

namespace {

bool IsViewer(const std::string& screen) {
  return app::SequenceSettingOf(screen).group == app::FadeGroup::Viewer;
}

// From one to the next, Back still leads to the game.
void Open(const std::string& viewer, const masterdata::Database& tables) {
  if (!tables.ready()) return spdlog::warn("{} needs the master tables", viewer);
  SequenceManager& flow = *SequenceManager::instance();
  flow.RequestChange(SequenceManager::Bootstrap(viewer), !IsViewer(flow.sequenceName()), false);
}

}  // namespace

void AddViewerPage(const Tools& tools) {
  AddActionViewer(tools.game, tools.map);
  AddEffectViewer(tools.game, tools.map);
  AddModelViewer(tools.game, tools.map);
  AddPictureViewer(tools.game, tools.map);
  AddSoundTest(tools.game, tools.map);
  AddTableViewer(tools.game, tools.map);
  AddRequestViewer(tools.game, tools.map);
  Page& page = tools.menu.page("Viewers");
  for (const auto& [name, setting] : app::AllSequences()) {
    if (!IsViewer(name)) continue;
    page.AddButton(name, [tools, name = name] {
      Open(name, tools.game.tables);
      tools.menu.Close();
    });
  }
}

}  // namespace devtools
