#pragma once

#include <string>

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/canvas/toggle.h"
#include "ui/theme/look.h"
#include "ui/theme/shapes.h"

// Ready-made parts for the templates of screens and windows. Each function adds a child object with its own
// size to the middle of the parent; the caller places it:
//   theme::AddButton(panel, "ButtonOk", "OK").rect.Place({.5f, 0}, {0, 60}, {300, theme::kButtonHeight});
namespace ui::theme {

// Adds the dark sheet behind a window, which takes all touches.
engine::Image& AddShade(engine::Object& parent);
// Adds the paper of a window, with a shadow. The parts of the window go below its object.
engine::Rect& AddPanel(engine::Object& parent, std::string name, glm::vec2 size);
// Adds a plain rounded area, such as a row or a badge.
engine::Image& AddArea(engine::Object& parent, std::string name, glm::vec2 size,
                       const engine::Colour& colour = kPaperDeep, float radius = 12);

engine::Text& AddText(engine::Object& parent, std::string name, std::string text, float size = kTextSize,
                      const engine::Colour& colour = kInk,
                      engine::TextAnchor anchor = engine::TextAnchor::MiddleCenter);
engine::Text& AddTitle(engine::Object& parent, std::string name, std::string text);
engine::Image& AddIcon(engine::Object& parent, Icon icon, const engine::Colour& colour = kInk,
                       float size = 40);

enum class ButtonStyle {
  Primary,    // what most players want here
  Secondary,  // everything else
  Danger,     // can't be undone
};
struct LabelledButton {
  engine::Button& button;
  engine::Text& label;
  engine::Rect& rect;
};
LabelledButton AddButton(engine::Object& parent, std::string name, std::string text,
                         ButtonStyle style = ButtonStyle::Secondary);
// Adds a round button with an icon, for example to close a window or to open a menu.
engine::Button& AddIconButton(engine::Object& parent, std::string name, Icon icon, float size = 60);

// Adds a bar that shows a value and can't be moved by the player.
engine::Slider& AddProgressBar(engine::Object& parent, std::string name, float width,
                               const engine::Colour& colour = kPrimary);
// Adds a box with a tick.
engine::Toggle& AddToggle(engine::Object& parent, std::string name);
// Adds one of the two faces of a Switch.
engine::Object& AddSwitchFace(engine::Object& parent, bool on);

}  // namespace ui::theme
