#pragma once

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "ui/theme/button_transition.h"

// What the parts of the theme are made of.
namespace ui::theme {

// A sliced sprite in a colour.
engine::Image& AddShape(engine::Object& parent, std::string name, glm::vec2 size,
                        std::shared_ptr<engine::Sprite> sprite, const engine::Colour& colour);
// Behind everything that the parent gets later. `fall` is how far below it lies: from higher up, it is wider
// too.
void AddShadow(engine::Object& parent, float radius, float strength, float fall);
void Embolden(engine::Text& label);

// A control that grows pale with all its parts while it can't be used.
template <class Control>
class Fading : public Control {
 protected:
  void DoStateTransition(engine::Selectable::State state, bool instant) override {
    Control::DoStateTransition(state, instant);
    const bool disabled = state == engine::Selectable::State::Disabled;
    this->object().template Get<engine::CanvasGroup>()->SetAlpha(disabled ? .4f : 1);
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
// A button of which these parts darken too when it is pressed.
inline engine::Button& AddButtonWith(engine::Object& object, std::initializer_list<engine::Graphic*> parts) {
  for (engine::Graphic* part : parts) SetStateColours(part->object().Add<ButtonTransition>());
  return AddControl<MultiImage<engine::Button>>(object);
}

}  // namespace ui::theme
