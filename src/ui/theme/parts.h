#pragma once

#include <string>

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/canvas/toggle.h"
#include "ui/theme/look.h"
#include "ui/theme/shapes.h"

// Ready-made parts for the templates of screens and windows. Each makes a child object, in the middle of its
// parent with a size of its own; the caller places it:
//   theme::AddButton(panel, "ButtonOk", "OK").rect.Place({.5f, 0}, {0, 60}, {300, theme::kButtonHeight});
namespace ui::theme {

// The dark sheet behind a window; it takes all touches.
engine::Image& AddShade(engine::Object& parent);
// Paper with a shadow. The parts of the window go below its object.
engine::Rect& AddPanel(engine::Object& parent, std::string name, glm::vec2 size);
// A plain rounded area, such as a row or a badge.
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
// Round, with an icon: to close, to open a menu.
engine::Button& AddIconButton(engine::Object& parent, std::string name, Icon icon, float size = 60);

// Shows a value; the player can't move it.
engine::Slider& AddProgressBar(engine::Object& parent, std::string name, float width,
                               const engine::Colour& colour = kPrimary);
// A box with a tick.
engine::Toggle& AddToggle(engine::Object& parent, std::string name);
// One of the two faces of a Switch.
engine::Object& AddSwitchFace(engine::Object& parent, bool on);

}  // namespace ui::theme
