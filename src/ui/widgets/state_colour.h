#pragma once

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "engine/scene/event.h"
#include "engine/text/colour.h"

namespace ui {

// Colours the graphic of its object by a number that others choose.
class GraphicColorSetter : public engine::Component {
 public:
  std::vector<engine::Colour> m_Colours;
  float m_Duration = 0;  // seconds of real time

  // Nothing for a number without a colour.
  void SetColor(int index);
  void Toggle(bool value) { SetColor(value ? 1 : 0); }
};

// Colours an image by how far it is filled: with the last colour whose amount has been reached, else white.
class ImageFillAmountColor : public engine::Component {
 public:
  struct ColorSetting {
    float amount;
    engine::Colour colour;
  };
  std::vector<ColorSetting> m_ColorSettings;  // rising

  void OnUpdate() override;

 private:
  std::ptrdiff_t index_ = -1;
};

// Colours the fill of a slider by its value: with the first colour whose ratio it doesn't pass, else white.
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

  std::vector<ColorSetting> colorSettings_;  // rising
  std::ptrdiff_t index_ = -1;
  engine::Event<float>::Id listener_ = 0;
};

}  // namespace ui
