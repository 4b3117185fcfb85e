#pragma once

#include <optional>

#include "app/flow/sequence_setting.h"
#include "app/help_desk/help_desk.h"
#include "screens/kit/screen.h"

namespace screens {

// The frame that all screens share.
struct ScreenLook {
  const char* titleId = nullptr;  // client text of the title bar with the Back button; null: no bar
  std::optional<app::HelpDesk::Placement> help{};  // topic of the help button in the title bar
  bool paper = true;                               // covers the map behind the screen
};

// Creates the view of a screen and connects the two. `fill` adds the parts to the room below the title bar.
void BuildView(Screen& screen, const ScreenLook& look, const std::function<void(engine::Object& room)>& fill);

// Adds a screen to the game. `fill` adds its parts to the room and wires them:
//   AddScreen<StampRallySpotsScreen>(game, map, {.name = StampRallySpots::kName, .showsField = true},
//                                    {.titleId = "STAMPRALLY_TITLE"}, Fill);
template <class Main>
void AddScreen(state::Game& game, const field::Map& map, app::SequenceSetting setting, const ScreenLook& look,
               std::function<void(Main& screen, engine::Object& room)> fill) {
  setting.build = [&game, &map, look, fill = std::move(fill)](engine::Object& object) {
    Main& screen = object.Add<Main>(game, map);
    BuildView(screen, look, [&](engine::Object& room) { fill(screen, room); });
  };
  app::AddSequence(std::move(setting));
}

}  // namespace screens
