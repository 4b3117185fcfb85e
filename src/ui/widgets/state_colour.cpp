#include "ui/widgets/state_colour.h"

#include <algorithm>

#include "engine/canvas/graphic.h"
#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"

namespace ui {

namespace {

constexpr float kFadeSeconds = .1f;

}  // namespace

void GraphicColorSetter::SetColor(int index) {
  auto* graphic = object().Get<engine::Graphic>();
  if (graphic == nullptr || index < 0 || index >= static_cast<int>(m_Colours.size())) return;
  graphic->CrossFade(m_Colours[index], m_Duration);
}

void ImageFillAmountColor::OnUpdate() {
  auto* image = object().Get<engine::Image>();
  if (image == nullptr) return;
  const auto next = std::ranges::upper_bound(m_ColorSettings, image->fillAmount(), {}, &ColorSetting::amount);
  const std::ptrdiff_t index = next - m_ColorSettings.begin() - 1;
  if (std::exchange(index_, index) == index) return;
  image->CrossFade(index < 0 ? engine::Colour(1) : m_ColorSettings[index].colour, kFadeSeconds);
}

void SliderValueColor::SetColorSettings(std::vector<ColorSetting> colorSettings) {
  colorSettings_ = std::move(colorSettings);
  index_ = -1;
  if (isActiveAndEnabled()) Show(true);
}

void SliderValueColor::OnEnable() {
  if (auto* slider = object().Get<engine::Slider>()) {
    listener_ = slider->onValueChanged.Add(*this, [this](float) { Show(false); });
  }
  Show(true);
}

void SliderValueColor::OnDisable() {
  if (auto* slider = object().Get<engine::Slider>()) slider->onValueChanged.Remove(listener_);
  index_ = -1;
}

void SliderValueColor::Show(bool instant) {
  auto* slider = object().Get<engine::Slider>();
  auto* fill = slider != nullptr && slider->fill ? slider->fill->object().Get<engine::Image>() : nullptr;
  if (fill == nullptr) return;
  const auto reached =
      std::ranges::lower_bound(colorSettings_, slider->normalizedValue(), {}, &ColorSetting::ratio);
  const std::ptrdiff_t index = reached - colorSettings_.begin();
  if (std::exchange(index_, index) == index) return;
  fill->CrossFade(reached == colorSettings_.end() ? engine::Colour(1) : reached->colour,
                  instant ? 0 : kFadeSeconds);
}

}  // namespace ui
