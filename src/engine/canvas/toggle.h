#pragma once

#include "engine/canvas/selectable.h"

namespace engine {

class Toggle;

// Keeps exactly one of its toggles on, or at most one if allowsNone is set.
class ToggleGroup : public Component {
 public:
  bool allowsNone = false;
  const std::vector<Ref<Toggle>>& toggles() const { return toggles_; }
  Toggle* on() const;

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles_;
};

// A control that a tap switches on and off.
class Toggle : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  Ref<Graphic> mark;  // visible while the toggle is on
  float markFadeSeconds = .1f;
  Event<bool> onValueChanged;

  bool isOn() const { return isOn_; }
  void Set(bool on) { Set(on, true); }
  void SetSilently(bool on) { Set(on, false); }
  void SetGroup(ToggleGroup* group);

  void OnEnable() override;
  void OnDestroy() override;
  void OnPointerClick(PointerEvent& event) override;
  void OnSubmit() override;

 private:
  void Set(bool on, bool notify);
  void Change(bool on, bool notify);
  void TurnOthersOff(bool notify);
  void ShowMark(float seconds);

  bool isOn_ = false;
  Ref<ToggleGroup> group_;
};

}  // namespace engine
