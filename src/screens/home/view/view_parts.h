#pragma once

#include "engine/canvas/layout_group.h"
#include "screens/home/view/home_view.h"

// What the templates of Home's parts share. The map aids, the features and the menus stand in columns and
// rows that don't meet, on screens of any shape.
namespace screens {

inline constexpr float kEdge = 12;      // from the sides of the screen
inline constexpr float kColumn = 48;    // from there to the middle of the buttons along them
inline constexpr float kRound = 60;     // a round button
inline constexpr float kBottom = 100;   // above the main menu
inline constexpr float kWideRow = 516;  // across a tall screen
inline constexpr float kRow = 436;      // leaves the column on the right free

// What a screen has left between them, seen from its middle.
inline engine::Area RoomBetween(const engine::Sides& controls, glm::vec2 screen) {
  return {-screen / 2.f + glm::vec2(controls.left, controls.bottom),
          screen / 2.f - glm::vec2(controls.right, controls.top)};
}

// A group of controls that comes and goes.
engine::Object& AddGroup(HomeView& view, MenuGroup group, const char* name);

void Bind(HomeView& view, engine::Button& button, std::function<void()> HomeView::Events::* event);

// The buttons for what a rank opens.
void AddFeatures(HomeView& view);
// What runs by itself while the player walks.
void AddAutoPaint(HomeView& view, engine::Object& group);
void AddNoteMenu(HomeView& view, engine::Object& group);

}  // namespace screens
