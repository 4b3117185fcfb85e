#pragma once

#include "engine/canvas/selectable.h"

namespace ui {

// Shows one of several objects, by its number, and goes on to the next with each tap.
class SwitchRotation : public engine::Selectable, public engine::ClickHandler, public engine::SubmitHandler {
 public:
  int m_MaxRotationIndex = 2;
  std::vector<engine::Ref<engine::Object>> m_ShowObjects;
  engine::Event<int> onValueChanged;

  int rotationIndex() const { return rotationIndex_; }
  // Shows the object with this number. Numbers beyond the last one wrap around.
  void Set(int value, bool sendCallback = true);

  void OnEnable() override;
  void OnPointerClick(engine::PointerEvent& event) override;
  void OnSubmit() override;

 private:
  void Show();
  int rotationIndex_ = 0;
};

// A switch that is on or off, and shows an object for each.
class Switch : public engine::Selectable, public engine::ClickHandler, public engine::SubmitHandler {
 public:
  engine::Ref<engine::Object> m_OnObject, m_OffObject;
  engine::Event<bool> onValueChanged;

  bool isOn() const { return isOn_; }
  void Set(bool value, bool sendCallback = true);

  void OnEnable() override;
  void OnPointerClick(engine::PointerEvent& event) override;
  void OnSubmit() override;

 private:
  void Show();
  bool isOn_ = false;
};

// Shows exactly one of its objects.
class ToggleGroupGameObject : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> m_Targets;

  int index() const { return index_; }
  // Shows the object with this number, limited to the valid range.
  void SetIndex(int value);
  void OnCreate() override { SetIndex(index_); }

 private:
  int index_ = 0;
};

// Steps through its objects, for buttons on either side.
class ObjectSwitcher : public ToggleGroupGameObject {
 public:
  bool m_Loop = true;  // the last object is followed by the first
  engine::Event<int> onValueChanged;

  void Set(int value, bool sendCallback = true);
  void Next() { Step(1); }
  void Prev() { Step(-1); }

 private:
  void Step(int by);
};

}  // namespace ui
