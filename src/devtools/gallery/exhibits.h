#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/object.h"

namespace state {
class Game;
class GameWork;
}  // namespace state

namespace devtools {

// One picture of the gallery.
struct Exhibit {
  std::string name;
  // Shows it on the layers of the interface.
  std::function<void()> show;
};

// Only the view of a screen: the screen itself would want to talk to the server. Sample words stand where
// nobody fills it.
Exhibit ViewOf(const std::string& screen, std::string name, std::function<void(engine::Object& view)> fill);

// Everything there is to see: pages of widgets, then windows, then screens.
std::vector<Exhibit> AllExhibits(state::Game& game);

// The widgets in all their states, on as many pages as they need.
std::vector<Exhibit> WidgetPages();
// The widgets that fill a screen.
std::vector<Exhibit> WidgetsInUse();
Exhibit Tweens();  // what each of them moves, from its beginning to its end

inline constexpr int kSampleTime = 1709305200;  // of letters and notes: the 2nd of March 2024 in Japan

// Windows with what the player reads and writes in them.
std::vector<Exhibit> WindowsInUse();

// The player with this experience, by whom the game's state is filled.
void FillPlayer(state::GameWork& work, int rankExp);
inline constexpr int kExperienced = 40'000;  // opens everything
void RunEfficacies(state::GameWork& work);   // that last a while

// Screens with what the game puts onto them. These and the next need the player.
std::vector<Exhibit> ScreensInUse(state::Game& game);
std::vector<Exhibit> HomeInUse(state::Game& game);  // in each of its modes

std::vector<Exhibit> InboxAndShops(state::Game& game);
std::vector<Exhibit> StatusAndCostumes(state::Game& game);

// Skins, items and rewards.
std::vector<Exhibit> Items(state::Game& game);

}  // namespace devtools
