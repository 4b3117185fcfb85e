#pragma once

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "ui/theme/button_transition.h"

// Helpers for the functions that add buttons, panels and other parts.
namespace ui::theme {

// Adds a sliced sprite in a colour as ink: a line, or another mark that stands out from its ground. AddArea
// adds a ground.
engine::Image& AddShape(engine::Object& parent, std::string name, glm::vec2 size,
                        std::shared_ptr<engine::Sprite> sprite, const engine::Colour& colour);
// Adds a shadow that is behind everything added to the parent later. `fall` is the distance by which it is
// lower; a longer one also makes it wider.
void AddShadow(engine::Object& parent, float radius, float strength, float fall);
void Embolden(engine::Text& label);

// A control that becomes pale, with everything in it, while it is disabled. Its words can still be read.
template <class Control>
class Fading : public Control {
 protected:
  void DoStateTransition(engine::Selectable::State state, bool instant) override {
    Control::DoStateTransition(state, instant);
    const bool disabled = state == engine::Selectable::State::Disabled;
    this->object().template Get<engine::CanvasGroup>()->SetAlpha(disabled ? .72f : 1);
  }
};
inline void SetStateColours(engine::Selectable& control) {
  engine::Selectable::Colours colours = control.colours();
  colours.selected = colours.disabled = engine::Colour(1);
  control.SetColours(colours);
}
template <class Control>
Control& AddControl(engine::Object& object) {
  object.GetOrAdd<engine::CanvasGroup>();
  Control& control = object.Add<Fading<Control>>();
  SetStateColours(control);
  return control;
}
// Adds a button whose parts darken with it when it is pressed.
inline engine::Button& AddButtonWith(engine::Object& object, std::initializer_list<engine::Graphic*> parts) {
  for (engine::Graphic* part : parts) SetStateColours(part->object().Add<ButtonTransition>());
  return AddControl<MultiImage<engine::Button>>(object);
}

}  // namespace ui::theme
