#pragma once

#include <functional>
#include <string>

#include "engine/canvas/input_field.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "ui/widgets/switch.h"

namespace devtools {

// A scrolling column of controls. The object of each control has its label as its name.
class Page : public engine::Component {
 public:
  engine::Wired<engine::Object> m_Column{"m_Column"};

  engine::Text& AddText(const std::string& words);
  engine::Button& AddButton(const std::string& words, std::function<void()> onClick);
  ui::Switch& AddSwitch(const std::string& words, bool isOn, std::function<void(bool)> onChange);
  struct Range {
    float from, to, value;
  };
  // Adds a slider for whole numbers.
  engine::Slider& AddSlider(const std::string& words, const Range& range,
                            std::function<void(float)> onChange);
  // `onWritten` is called after every edit, even if the text is the same.
  engine::InputField& AddInput(const std::string& words, std::function<void(const std::string&)> onWritten);
  // Adds several options, of which exactly one is chosen.
  void AddChoice(const std::vector<std::string>& words, int chosen, std::function<void(int)> onChoose);
  // Adds a button that switches through a few values.
  void AddRotation(const std::string& words, const std::vector<std::string>& values,
                   std::function<void(int)> onChoose);
  void Clear();

 private:
  engine::Object& AddRow(const std::string& words, float controlWidth);
};

// Adds a page that fills the room.
Page& AddPage(engine::Object& room, const std::string& name);

}  // namespace devtools
