#pragma once

#include "engine/canvas/input_field.h"
#include "ui/theme/parts.h"

// Parts that many screens have in common. Like those of parts.h they have a size of their own, and the caller
// places them. Empty words are filled in by the screen, or by a Localize that the template adds to the label.
namespace ui::theme {

// Along the upper edge of the parent.
struct TitleBar {
  engine::Button& back;
  engine::Text& title;
};
TitleBar AddTitleBar(engine::Object& parent);

// Several views of one thing, of which exactly one is chosen: the first, at the beginning.
struct Tab {
  engine::Toggle& toggle;
  engine::Text& label;
};
std::vector<Tab> AddTabs(engine::Object& parent, std::string name, const std::vector<std::string>& words);

// Puts a detail below its title, both in the middle of their parent less the margins. A long title takes two
// lines, and is never smaller than its detail. To be called whenever the words have changed.
void StackWords(engine::Text& title, engine::Text& detail, float top = 6, float bottom = 6);

// Fills the row of a list: a picture, a title above a smaller line, and a value on the right.
struct ListRow {
  engine::Button& button;
  engine::Image& picture;
  engine::Text &title, &detail, &value;
};
ListRow AddListRow(engine::Object& row);

// An icon above a word, for menus.
LabelledButton AddTile(engine::Object& parent, std::string name, Icon icon, std::string word = "");
// A sheet that lies on the screen's own paper, for parts that belong together.
engine::Rect& AddCard(engine::Object& parent, std::string name, glm::vec2 size);
// A number that waits for the player, on the upper right corner of its parent.
engine::Text& AddBadge(engine::Object& parent);
engine::Text& AddBadge(const Tab& tab);           // hidden at first
void SetBadge(engine::Text& badge, int waiting);  // hidden without any
// An icon with a number behind it.
struct Counter {
  engine::Text& number;
  engine::Rect& rect;
};
Counter AddCounter(engine::Object& parent, Icon icon, const engine::Colour& colour = kPrimary);
// Set by the player, 0 to 1 at first.
engine::Slider& AddSlider(engine::Object& parent, std::string name, float width = 300);
engine::InputField& AddInputField(engine::Object& parent, std::string name, std::string placeholder = "");
// For the name of a player: short, and without pictures, which don't travel well.
engine::InputField& AddNameField(engine::Object& parent, std::string name);
// A round stamp, a little askew, on what has been done.
engine::Object& AddPostmark(engine::Object& parent, Icon icon, float size);
// What a screen shows while there is nothing to show.
engine::Text& AddEmptyState(engine::Object& parent, Icon icon, std::string words = "");

}  // namespace ui::theme
