#include "screens/option_setting/option_rows.h"

#include <algorithm>
#include <array>

#include "engine/canvas/layout_group.h"
#include "engine/canvas/pointer.h"
#include "save/settings.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/localize.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"
#include "ui/widgets/templates.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;
using ui::SoundSetting;

namespace {

constexpr float kRowHeight = 76, kControl = 72;

// Adds a row with a text on the left, and room for a control of this width on the right. A higher row has
// more space below the text.
Object& AddRow(Object& column, const RowWords& words, float controlWidth, float height = kRowHeight) {
  Image& area = theme::AddArea(column, words.textId, {theme::kColumnWidth, height});
  area.object().Add<LayoutElement>().SetPreferred(1, height);
  const bool hasDetail = words.detailId != nullptr;
  const auto line = [&](const char* id, float from, float to, float size, const Colour& colour) {
    Text& text = theme::AddText(area.object(), "Text", "", size, colour, TextAnchor::MiddleLeft);
    text.rect().SetAnchors({0, 1}, {1, 1});
    text.rect().SetOffsetMin({theme::kGap, (from - 1) * kRowHeight});
    text.rect().SetOffsetMax({-controlWidth - 2 * theme::kGap, (to - 1) * kRowHeight});
    text.object().Add<ui::Localize>(id);
  };
  line(words.textId, hasDetail ? .42f : 0, hasDetail ? .95f : 1, theme::kTextSize, theme::kInk);
  if (hasDetail) line(words.detailId, .08f, .46f, theme::kSmallSize, theme::kInkSoft);
  return area.object();
}

void PlaceControl(Object& control, glm::vec2 size) {
  RectOf(control).Place({1, .5f}, {-theme::kGap - size.x / 2, 0}, size);
}

}  // namespace

void AddSwitchRow(OptionSettingScreen& screen, Object& column, const RowWords& words, BoolSetting setting,
                  void (*apply)(bool)) {
  ui::Switch& control = ui::AddSwitch(AddRow(column, words, kControl), "Switch");
  PlaceControl(control.object(), {kControl, 48});
  control.Set(screen.game.save.settings.*setting, false);
  control.onValueChanged.AddFixed([&screen, setting, apply](bool isOn) {
    screen.Change(setting, isOn);
    if (apply != nullptr) apply(isOn);
    SoundSetting::PlaySound(SoundSetting::Type::Option);
  });
}

void AddVolumeRow(OptionSettingScreen& screen, Object& column, const RowWords& words,
                  float save::SettingValues::* volume, app::SoundManager::Category category) {
  constexpr float kWidth = 260;
  Slider& slider = theme::AddSlider(AddRow(column, words, kWidth), "Slider", kWidth);
  PlaceControl(slider.object(), {kWidth, 56});
  slider.SetRange(0, 100);
  slider.SetSilently(screen.game.save.settings.*volume * 100);
  slider.onValueChanged.AddFixed([&screen, volume, category](float value) {
    const float share = std::clamp(value * .01f, 0.f, 1.f);
    screen.Change(volume, share);
    app::SoundManager::instance().SetVolume(category, share);
  });
  // The music is audible while its volume changes; for sounds, a sample is played.
  if (category == app::SoundManager::Category::SE)
    slider.object().Add<PointerTrigger>().Add(
        PointerTrigger::Release, [](auto&) { SoundSetting::PlaySound(SoundSetting::Type::Option); });
}

void AddPaintLimitRow(OptionSettingScreen& screen, Object& column) {
  static constexpr std::array<std::int32_t, 6> kLimits = {1, 100, 1000, 10000, 100000, -1};
  constexpr float kWidth = 230, kHeight = 124;
  Object& row = AddRow(column, {"OPTION_PAINT_LIMIT"}, 0, kHeight);
  Text& value = theme::AddText(row, "Value", "", theme::kTextSize, theme::kPrimary, TextAnchor::MiddleLeft);
  value.rect().Place({0, 0}, {theme::kGap + kWidth / 2, 32}, {kWidth, 48});
  auto& label = value.object().Add<ui::Localize>();
  Slider& slider = theme::AddSlider(row, "Slider", kWidth);
  RectOf(slider.object()).Place({1, 0}, {-theme::kGap - kWidth / 2, 32}, {kWidth, 56});
  slider.SetRange(0, kLimits.size() - 1);
  slider.SetWholeNumbers(true);

  const auto show = [&label](std::size_t index) {
    label.SetId("OPTION_BLOCK_PAINT_QMP_NUM_" + std::to_string(index));
  };
  // If the saved limit isn't a step of the slider, it stays until the player moves the slider.
  const auto now = std::ranges::find(kLimits, screen.game.save.settings.remoteWalkingPointLimit);
  const std::size_t index = now != kLimits.end() ? now - kLimits.begin() : 0;
  slider.SetSilently(float(index));
  show(index);
  slider.onValueChanged.AddFixed([&screen, show](float to) {
    const std::size_t chosen = std::min(std::size_t(to), kLimits.size() - 1);
    screen.Change(&save::Settings::remoteWalkingPointLimit, kLimits[chosen]);
    show(chosen);
  });
}

Toggle& AddToggleRow(Object& column, const RowWords& words) {
  Toggle& toggle = theme::AddToggle(AddRow(column, words, kControl), "Toggle");
  PlaceControl(toggle.object(), RectOf(toggle.object()).size());
  return toggle;
}

Button& AddButtonRow(Object& column, const RowWords& words, theme::Icon icon, std::function<void()> onClick) {
  constexpr float kIcon = 36;
  Object& row = AddRow(column, words, kIcon);
  Image& mark = theme::AddIcon(row, icon, theme::kPrimary, kIcon);
  PlaceControl(mark.object(), glm::vec2(kIcon));
  auto& button = theme::AddControl<Button>(row);
  button.onClick.AddFixed(std::move(onClick));
  row.Add<ui::ButtonClickSound>();
  return button;
}

Text& AddValueRow(Object& column, const RowWords& words) {
  constexpr float kWidth = 200;
  Object& row = AddRow(column, words, kWidth);
  Text& value = theme::AddText(row, "Value", "", theme::kTextSize, theme::kPrimary, TextAnchor::MiddleRight);
  PlaceControl(value.object(), {kWidth, 48});
  return value;
}

Text& AddTextRow(Object& column) {
  constexpr float kGap = theme::kGap;
  Object& row = Object::Create("Text", &column);
  RectOf(row).SetSizeDelta({theme::kColumnWidth, 0});
  row.Add<VerticalGroup>().Set({.padding = {kGap, kGap, kGap, kGap}, .controls = {true, true}});
  Text& text = theme::AddText(row, "Text", "");
  // At once, as its width decides how a text is aligned.
  text.rect().SetSizeDelta({theme::kColumnWidth - 2 * kGap, 0});
  return text;
}

}  // namespace screens
