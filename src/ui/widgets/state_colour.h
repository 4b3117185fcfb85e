#pragma once

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "engine/scene/event.h"
#include "engine/text/colour.h"

namespace ui {

// Gives the graphic of its object one of several colours, by number.
class GraphicColorSetter : public engine::Component {
 public:
  std::vector<engine::Colour> m_Colours;
  float m_Duration = 0;  // seconds of real time for the change to another colour

  // Changes to the colour with this index. Does nothing if there is none.
  void SetColor(int index);
  void Toggle(bool value) { SetColor(value ? 1 : 0); }
};

// Colours an image by its fill amount: with the last colour whose amount has been reached, otherwise white.
class ImageFillAmountColor : public engine::Component {
 public:
  struct ColorSetting {
    float amount;
    engine::Colour colour;
  };
  std::vector<ColorSetting> m_ColorSettings;  // in rising order of amount

  void OnUpdate() override;

 private:
  std::ptrdiff_t index_ = -1;
};

// Colours the fill of a slider by its value: with the first colour whose ratio isn't exceeded, otherwise
// white.
class SliderValueColor : public engine::Component {
 public:
  struct ColorSetting {
    float ratio;
    engine::Colour colour;
  };
  void SetColorSettings(std::vector<ColorSetting> colorSettings);

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Show(bool instant);

  std::vector<ColorSetting> colorSettings_;  // in rising order of ratio
  std::ptrdiff_t index_ = -1;
  engine::Event<float>::Id listener_ = 0;
};

}  // namespace ui
