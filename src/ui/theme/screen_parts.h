#pragma once

#include "engine/canvas/input_field.h"
#include "ui/theme/parts.h"

// Parts that many screens share. As in parts.h, each has its own size, and the caller places it. Empty labels
// are filled in by the screen, or by a Localize that the template adds to them.
namespace ui::theme {

// A bar along the upper edge of the parent.
struct TitleBar {
  engine::Button& back;
  engine::Text& title;
};
TitleBar AddTitleBar(engine::Object& parent);

// One of several tabs, of which exactly one is selected: at first the one on the left.
struct Tab {
  engine::Toggle& toggle;
  engine::Text& label;
};
std::vector<Tab> AddTabs(engine::Object& parent, std::string name, const std::vector<std::string>& words);

// Puts a detail below its title, with both centred vertically in their parent, within the margins. A long
// title takes two lines, and is never smaller than its detail. Call it whenever the texts have changed.
void StackWords(engine::Text& title, engine::Text& detail, float top = 6, float bottom = 6);

// The parts that fill the row of a list: a picture, a title above a smaller line, and a value on the right.
struct ListRow {
  engine::Button& button;
  engine::Image& picture;
  engine::Text &title, &detail, &value;
};
ListRow AddListRow(engine::Object& row);

// Adds a button for menus: an icon above a word.
LabelledButton AddTile(engine::Object& parent, std::string name, Icon icon, std::string word = "");
// Adds a panel that groups parts of a screen.
engine::Rect& AddCard(engine::Object& parent, std::string name, glm::vec2 size);
// Adds a badge to the upper right corner of the parent, for the number of things that wait for the player.
engine::Text& AddBadge(engine::Object& parent);
engine::Text& AddBadge(const Tab& tab);           // hidden at first
void SetBadge(engine::Text& badge, int waiting);  // hides the badge if the number is 0
// An icon followed by a number.
struct Counter {
  engine::Text& number;
  engine::Rect& rect;
};
Counter AddCounter(engine::Object& parent, Icon icon, const engine::Colour& colour = kPrimary);
// Adds a slider that the player moves. It goes from 0 to 1 unless another range is set.
engine::Slider& AddSlider(engine::Object& parent, std::string name, float width = 300);
engine::InputField& AddInputField(engine::Object& parent, std::string name, std::string placeholder = "");
// Adds a field for a player's name: short, and without emoji, which not every device can show.
engine::InputField& AddNameField(engine::Object& parent, std::string name);
// Limits a field to the characters of players' names.
void TakeName(engine::InputField& input);
// Makes a field take a code: without spaces, and with plain letters where the input method writes wide ones.
void TakeCode(engine::InputField& input);
// Adds a round, slightly tilted stamp, for something that has been done.
engine::Object& AddPostmark(engine::Object& parent, Icon icon, float size);
// Adds an icon and a text that a screen shows while it has nothing else to show.
engine::Text& AddEmptyState(engine::Object& parent, Icon icon, std::string words = "");

}  // namespace ui::theme
