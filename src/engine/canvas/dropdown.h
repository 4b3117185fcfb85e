#pragma once

#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"

namespace engine {

// One of several texts, chosen from a list that opens over everything else on a tap, and closes with a choice
// or a tap beside it.
class Dropdown : public Selectable, public ClickHandler, public SubmitHandler {
 public:
  Ref<Text> caption;  // shows the chosen option
  Ref<Rect> list;     // seen while open
  Ref<Rect> content;  // gets the items, and lays them out; the list itself where none is set
  // Makes the button of an option with a label of its own.
  std::function<Button&(Object& parent, const std::string& option)> makeItem;
  Event<int> onValueChanged;

  const std::vector<std::string>& options() const { return options_; }
  void SetOptions(std::vector<std::string> options);

  int value() const { return value_; }
  void Set(int value) { Set(value, true); }  // kept within the options
  void SetSilently(int value) { Set(value, false); }

  bool isOpen() const { return static_cast<bool>(curtain_); }
  void Open();
  void Close();

  void OnCreate() override;
  void OnDisable() override;
  void OnPointerClick(PointerEvent&) override;
  void OnSubmit() override { Open(); }

 private:
  void Set(int value, bool notify);
  void ShowCaption();

  std::vector<std::string> options_;
  int value_ = 0;
  Ref<Object> curtain_;  // behind the open list
  std::vector<Ref<Object>> items_;
};

}  // namespace engine
