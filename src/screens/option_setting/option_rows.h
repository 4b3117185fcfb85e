#pragma once

#include "app/sound/sound_manager.h"
#include "screens/option_setting/option_setting_screen.h"
#include "ui/theme/parts.h"

// The lines of the settings' pages.
namespace screens {

struct RowWords {
  const char* textId;
  const char* detailId = nullptr;  // of the smaller line below
};

using BoolSetting = bool save::Settings::*;

// `apply` is what has to happen at once; everything else reads the save when it needs it.
void AddSwitchRow(OptionSettingScreen& screen, engine::Object& column, const RowWords& words,
                  BoolSetting setting, void (*apply)(bool) = nullptr);
void AddVolumeRow(OptionSettingScreen& screen, engine::Object& column, const RowWords& words,
                  float save::Settings::* volume, app::SoundManager::Category category);
// From how many walking points on the map asks before it paints from afar.
void AddPaintLimitRow(OptionSettingScreen& screen, engine::Object& column);

engine::Toggle& AddToggleRow(engine::Object& column, const RowWords& words);
// Leads somewhere.
engine::Button& AddButtonRow(engine::Object& column, const RowWords& words, ui::theme::Icon icon,
                             std::function<void()> onClick);
engine::Text& AddValueRow(engine::Object& column, const RowWords& words);
engine::Text& AddTextRow(engine::Object& column);

}  // namespace screens
