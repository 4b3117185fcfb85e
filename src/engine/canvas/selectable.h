#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/pointer.h"

namespace engine {

// Base class of controls. It keeps whether a control can be used, and gives it a look for each state. A
// CanvasGroup above that isn't interactable makes the control unusable, too.
class Selectable : public Component,
                   public EnterHandler,
                   public ExitHandler,
                   public PressHandler,
                   public ReleaseHandler,
                   public SelectHandler,
                   public DeselectHandler,
                   public GroupListener {
 public:
  enum class State { Normal, Highlighted, Pressed, Selected, Disabled };

  // Colours for each state, multiplied with the target graphic's own colour.
  struct Colours {
    Colour normal{1, 1, 1, 1};
    Colour highlighted{.96f, .96f, .96f, 1};
    Colour pressed{.78f, .78f, .78f, 1};
    Colour selected{.96f, .96f, .96f, 1};
    Colour disabled{.78f, .78f, .78f, .5f};
    float multiplier = 1;
    float fadeSeconds = .1f;
  };

  Ref<Graphic> target;  // shows the state; by default the graphic on the same object
  bool tints = true;    // whether the target gets the colour of the state

  const Colours& colours() const { return colours_; }
  void SetColours(const Colours& colours);

  bool interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  // Whether the control is interactable and active, and no group above forbids its use.
  bool isUsable() const;
  State state() const;
  bool isPressed() const { return pressed_; }
  void Select();

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnPointerEnter(PointerEvent&) override;
  void OnPointerExit(PointerEvent&) override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnSelect() override;
  void OnDeselect() override;
  void OnGroupChanged() override { UpdateState(); }

 protected:
  // Shows a state; called whenever it changes.
  virtual void DoStateTransition(State state, bool instant);
  void UpdateState(bool instant = false);

 private:
  Colours colours_;
  bool interactable_ = true;
  bool over_ = false, pressed_ = false, selected_ = false;
  State shown_ = State::Normal;
};

// Raises onClick when tapped, or when submitted while selected.
class Button : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  Event<> onClick;
  // Acts as a tap does: nothing happens if the button can't be used.
  void Click();
  void OnPointerClick(PointerEvent& event) override;
  void OnSubmit() override { Click(); }
};

}  // namespace engine
