#include "devtools/menu/page.h"

#include <fmt/format.h>

#include "engine/canvas/layout_group.h"
#include "engine/canvas/toggle.h"
#include "ui/lists/scroll_column.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"
#include "ui/widgets/templates.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kRowHeight = 60;

void PlaceControl(Object& control, glm::vec2 size) {
  RectOf(control).Place({1, .5f}, {-theme::kGap - size.x / 2, 0}, size);
}

}  // namespace

Object& Page::AddRow(const std::string& words, float controlWidth) {
  Image& area =
      theme::AddArea(*m_Column, words.substr(0, words.find('\n')), {theme::kColumnWidth, kRowHeight});
  area.object().Add<LayoutElement>().SetPreferred(1, kRowHeight);
  Text& text =
      theme::AddText(area.object(), "Text", words, theme::kSmallSize, theme::kInk, TextAnchor::MiddleLeft);
  text.rect().Fill(theme::kGap, 0, controlWidth + 2 * theme::kGap, 0);
  return area.object();
}

Text& Page::AddText(const std::string& words) {
  Text& text =
      theme::AddText(*m_Column, "Text", words, theme::kSmallSize, theme::kInkSoft, TextAnchor::UpperLeft);
  text.rect().SetSizeDelta({theme::kColumnWidth - 2 * theme::kGap, 0});
  return text;
}

Button& Page::AddButton(const std::string& words, std::function<void()> onClick) {
  constexpr float kIcon = 30;
  Object& row = AddRow(words, kIcon);
  PlaceControl(theme::AddIcon(row, theme::Icon::Next, theme::kPrimary, kIcon).object(), glm::vec2(kIcon));
  auto& button = theme::AddControl<Button>(row);
  button.onClick.AddFixed(std::move(onClick));
  return button;
}

ui::Switch& Page::AddSwitch(const std::string& words, bool isOn, std::function<void(bool)> onChange) {
  constexpr glm::vec2 kSize(72, 48);
  ui::Switch& control = ui::AddSwitch(AddRow(words, kSize.x), "Switch");
  PlaceControl(control.object(), kSize);
  control.Set(isOn, false);
  control.onValueChanged.AddFixed(std::move(onChange));
  return control;
}

Slider& Page::AddSlider(const std::string& words, const Range& range, std::function<void(float)> onChange) {
  constexpr float kWidth = 200, kNumber = 70;
  Object& row = AddRow(words, kWidth + kNumber);
  Text& number = theme::AddText(row, "Number", fmt::format("{:.0f}", range.value), theme::kSmallSize,
                                theme::kPrimary, TextAnchor::MiddleRight);
  PlaceControl(number.object(), {kNumber, 48});
  Slider& slider = theme::AddSlider(row, "Slider", kWidth);
  RectOf(slider.object()).Place({1, .5f}, {-theme::kGap - kNumber - kWidth / 2, 0}, {kWidth, 56});
  slider.SetWholeNumbers(true);
  slider.SetRange(range.from, range.to);
  slider.SetSilently(range.value);
  slider.onValueChanged.AddFixed([&number, onChange = std::move(onChange)](float value) {
    number.SetText(fmt::format("{:.0f}", value));
    onChange(value);
  });
  return slider;
}

InputField& Page::AddInput(const std::string& words, std::function<void(const std::string&)> onWritten) {
  constexpr glm::vec2 kSize(330, 48);
  InputField& input = theme::AddInputField(AddRow(words, kSize.x), "Input", "");
  PlaceControl(input.object(), kSize);
  input.onEndEdit.AddFixed([&input, onWritten = std::move(onWritten)](const std::string& text) {
    if (!input.wasCancelled()) onWritten(text);
  });
  return input;
}

void Page::AddChoice(const std::vector<std::string>& words, int chosen, std::function<void(int)> onChoose) {
  ToggleGroup* group = nullptr;
  for (int i = 0; i < std::ssize(words); ++i) {
    Object& row = AddRow(words[i], 44);
    if (group == nullptr) group = &row.Add<ToggleGroup>();
    Toggle& toggle = theme::AddToggle(row, "Toggle");
    PlaceControl(toggle.object(), RectOf(toggle.object()).size());
    toggle.SetGroup(group);
    toggle.SetSilently(i == chosen);
    toggle.object().Add<ui::ToggleValueChangedSound>().m_PlayOff = false;
    toggle.onValueChanged.AddFixed([i, onChoose](bool isOn) {
      if (isOn) onChoose(i);
    });
  }
}

void Page::AddRotation(const std::string& words, const std::vector<std::string>& values,
                       std::function<void(int)> onChoose) {
  constexpr glm::vec2 kSize(200, 48);
  Object& row = AddRow(words, kSize.x);
  auto& control = theme::AddControl<ui::SwitchRotation>(row);
  control.m_MaxRotationIndex = static_cast<int>(values.size());
  for (const std::string& value : values) {
    Text& text =
        theme::AddText(row, "Value", value, theme::kSmallSize, theme::kPrimary, TextAnchor::MiddleRight);
    PlaceControl(text.object(), kSize);
    control.m_ShowObjects.emplace_back(text.object());
  }
  control.onValueChanged.AddFixed(std::move(onChoose));
}

void Page::Clear() { DestroyChildren(*m_Column); }

Page& AddPage(Object& room, const std::string& name) {
  Object& object = Object::Create(name, &room);
  RectOf(object).Fill();
  object.SetActive(false);
  Page& page = object.Add<Page>();
  page.m_Column = ui::AddScrollColumn(object);
  return page;
}

}  // namespace devtools
