#pragma once

#include "engine/canvas/layout_group.h"
#include "screens/home/view/home_view.h"

// Sizes and functions for the templates of the home screen. The map aids, the features and the menus are in
// columns and rows that don't overlap, on screens of any shape.
namespace screens {

inline constexpr float kEdge = 12;      // distance from the sides of the screen
inline constexpr float kColumn = 48;    // distance from the sides to the middle of the buttons
inline constexpr float kRound = 60;     // diameter of a round button
inline constexpr float kBottom = 100;   // distance from the bottom, above the main menu
inline constexpr float kWideRow = 516;  // width of a row across a tall screen
inline constexpr float kRow = 436;      // width of a row that leaves the right column free

// Returns the area between the controls at the sides of a screen, relative to its middle.
inline engine::Area RoomBetween(const engine::Sides& controls, glm::vec2 screen) {
  return {-screen / 2.f + glm::vec2(controls.left, controls.bottom),
          screen / 2.f - glm::vec2(controls.right, controls.top)};
}

// Adds a group of controls that can fade in and out.
engine::Object& AddGroup(HomeView& view, MenuGroup group, const char* name);

void Bind(HomeView& view, engine::Button& button, std::function<void()> HomeView::Events::* event);

// Adds the buttons of the features that a rank unlocks.
void AddFeatures(HomeView& view);
// Adds the countdown of auto paint, which also paints blocks of rides.
void AddAutoPaint(HomeView& view, engine::Object& group);
void AddNoteMenu(HomeView& view, engine::Object& group);

}  // namespace screens
