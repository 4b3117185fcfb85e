#pragma once

#include "app/sound/sound_manager.h"
#include "screens/option_setting/option_setting_screen.h"
#include "ui/theme/parts.h"

// The rows of the settings' pages.
namespace screens {

struct RowWords {
  const char* textId;
  const char* detailId = nullptr;  // smaller text below the first one
};

using BoolSetting = bool save::SettingValues::*;

// Adds a switch for a setting. `apply` is for settings that need a call to take effect; all others are read
// from the save when they are needed.
void AddSwitchRow(OptionSettingScreen& screen, engine::Object& column, const RowWords& words,
                  BoolSetting setting, void (*apply)(bool) = nullptr);
void AddVolumeRow(OptionSettingScreen& screen, engine::Object& column, const RowWords& words,
                  float save::SettingValues::* volume, app::SoundManager::Category category);
// Adds a slider for the price, in walking points, from which the game asks before it paints remotely.
void AddPaintLimitRow(OptionSettingScreen& screen, engine::Object& column);

engine::Toggle& AddToggleRow(engine::Object& column, const RowWords& words);
// Adds a row that works as a button.
engine::Button& AddButtonRow(engine::Object& column, const RowWords& words, ui::theme::Icon icon,
                             std::function<void()> onClick);
engine::Text& AddValueRow(engine::Object& column, const RowWords& words);
engine::Text& AddTextRow(engine::Object& column);

}  // namespace screens
