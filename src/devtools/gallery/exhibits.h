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
  // Shows the exhibit on the layers of the interface.
  std::function<void()> show;
};

// Shows only the view of a screen, because the screen itself would call the server. `fill` sets the content.
// If it is null, all empty labels get sample text.
Exhibit ViewOf(const std::string& screen, std::string name, std::function<void(engine::Object& view)> fill);

// Returns all exhibits: pages of widgets, then windows, then screens.
std::vector<Exhibit> AllExhibits(state::Game& game);

// The widgets in all their states, on several pages.
std::vector<Exhibit> WidgetPages();
// Widgets in realistic use, each on a separate screen.
std::vector<Exhibit> WidgetsInUse();
Exhibit Tweens();  // the positions of each tween from start to end

inline constexpr int kSampleTime = 1709305200;  // date of letters and notes: 2 March 2024 in Japan

// Windows with realistic content.
std::vector<Exhibit> WindowsInUse();

// Sets the player's experience, and fills the rest of the game's state to match.
void FillPlayer(state::GameWork& work, int rankExp);
inline constexpr int kExperienced = 40'000;  // experience that unlocks everything
void RunEfficacies(state::GameWork& work);   // starts efficacies with a duration

// Screens with realistic content. Like all exhibits below, they need a player.
std::vector<Exhibit> ScreensInUse(state::Game& game);
std::vector<Exhibit> HomeInUse(state::Game& game);  // the home screen in each of its modes

std::vector<Exhibit> InboxAndShops(state::Game& game);
std::vector<Exhibit> StatusAndCostumes(state::Game& game);

// Skins, items and rewards.
std::vector<Exhibit> Items(state::Game& game);

}  // namespace devtools
