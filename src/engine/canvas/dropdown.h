#pragma once

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"

namespace engine {

// One of several texts, chosen from a list that opens on a tap and closes with a choice or a tap beside it.
class Dropdown : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  Ref<Text> caption;
  // Hidden; a copy of it is made for each option by `makeItem`, below the list's content.
  Ref<Rect> list;     // shown while open
  Ref<Rect> content;  // holds the items; the list itself where none is set
  // Makes an empty item: a button with a label.
  std::function<Button&(Object& parent)> makeItem;
  Event<int> onValueChanged;

  const std::vector<std::string>& options() const { return options_; }
  void SetOptions(std::vector<std::string> options);
  void AddOption(std::string option);

  int value() const { return value_; }
  void Set(int value) { Set(value, true); }
  void SetSilently(int value) { Set(value, false); }

  bool isOpen() const { return static_cast<bool>(blocker_); }
  void Open();
  void Close();

  void OnEnable() override;
  void OnDisable() override;
  void OnPointerClick(PointerEvent&) override;
  void OnSubmit() override;

 private:
  void Set(int value, bool notify);
  void ShowCaption();

  std::vector<std::string> options_;
  int value_ = 0;
  Ref<Object> blocker_;
  std::vector<Ref<Object>> items_;
};

}  // namespace engine
