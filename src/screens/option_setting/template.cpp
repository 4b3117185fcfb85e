#include "app/help_desk/help_desk.h"
#include "engine/services/services.h"
#include "screens/destinations/player.h"
#include "screens/kit/screen_template.h"
#include "screens/option_setting/account_actions.h"
#include "screens/option_setting/credit_window.h"
#include "screens/option_setting/option_rows.h"

namespace screens {

using engine::Object;
using ui::theme::Icon;

namespace {

using Place = app::HelpDesk::Placement;

using Fill = void (*)(OptionSettingScreen& screen, OptionPage& page);

void AddSound(OptionSettingScreen& screen, OptionPage& page) {
  Object& column = *page.m_Column;
  AddVolumeRow(screen, column, {"OPTION_BGM"}, &save::Settings::bgmVolume, app::SoundManager::Category::BGM);
  AddVolumeRow(screen, column, {"OPTION_SE"}, &save::Settings::seVolume, app::SoundManager::Category::SE);
}

void AddMap(OptionSettingScreen& screen, OptionPage& page) {
  Object& column = *page.m_Column;
  AddSwitchRow(screen, column, {"OPTION_NIGHT_MODE", "OPTION_NIGHT_MODE_DETAIL"}, &save::Settings::nightMode);
  AddSwitchRow(screen, column, {"OPTION_MAP_TEXT", "OPTION_MAP_TEXT_DETAIL"},
               &save::Settings::visibleMapText);
  AddSwitchRow(screen, column, {"OPTION_MAP_TARGET", "OPTION_MAP_TARGET_DETAIL"},
               &save::Settings::mapTargetMode);
  AddSwitchRow(screen, column, {"OPTION_UI_SPOT", "OPTION_UI_SPOT_DETAIL"}, &save::Settings::homeUISpotMode);
  AddSwitchRow(screen, column, {"OPTION_SHAKE", "OPTION_SHAKE_DETAIL"}, &save::Settings::paintVibrateMode,
               [](bool shakes) {
                 if (shakes) engine::Services::Current().device->Vibrate(20);
               });
  AddPaintLimitRow(screen, column);
  AddSwitchRow(screen, column, {"OPTION_LOW_RESOLUTION", "OPTION_LOW_RESOLUTION_DETAIL"},
               &save::Settings::isLowResolution);
  AddSwitchRow(screen, column, {"OPTION_AUTO_SLEEP", "OPTION_AUTO_SLEEP_DETAIL"}, &save::Settings::autoSleep,
               [](bool sleeps) { engine::Services::Current().device->KeepAwake(!sleeps); });
}

void AddCamera(OptionSettingScreen& screen, OptionPage& page) {
  Object& column = *page.m_Column;
  AddSwitchRow(screen, column, {"OPTION_SWIPE_3D", "OPTION_SWIPE_DETAIL"},
               &save::Settings::singleSwipeRotate3D);
  AddSwitchRow(screen, column, {"OPTION_SWIPE_2D", "OPTION_SWIPE_DETAIL"},
               &save::Settings::singleSwipeRotate2D);
  AddSwitchRow(screen, column, {"OPTION_VERTICAL_REVERSE"}, &save::Settings::isVerticalCameraReverse);
  AddSwitchRow(screen, column, {"OPTION_HORIZONTAL_REVERSE"}, &save::Settings::isHorizontalCameraReverse);
}

void AddSupport(OptionSettingScreen& screen, OptionPage& page) {
  Object& column = *page.m_Column;
  const app::HelpDesk desk(screen.game);
  AddButtonRow(column, {"OPTION_NEWS"}, Icon::Info, [desk] { desk.ShowNews(); });
  AddButtonRow(column, {"OPTION_HELP"}, Icon::Help, app::HelpDesk::ShowHelp);
  AddButtonRow(column, {"OPTION_INQUIRY"}, Icon::Mail,
               [desk] { desk.ShowInquiry(app::HelpDesk::InquiryFrom::Option); });
  const auto article = [&](const char* textId, Place place) {
    AddButtonRow(column, {textId}, Icon::Next, [desk, place] { desk.ShowByPlacement(place); });
  };
  article("OPTION_TERMS", Place::Terms);
  article("OPTION_PRIVACY", Place::PrivacyPolicy);
  article("OPTION_TRADE_LAW", Place::TradeLaw);
  article("OPTION_PAYMENT_LAW", Place::PaymentLaw);
  AddButtonRow(column, {"OPTION_CREDIT"}, Icon::Heart, [] { CreditWindow::Show(); });
}

void FillScreen(OptionSettingScreen& screen, Object& room) {
  struct Entry {
    const char *titleId, *detailId;
    Fill fill;
  };
  constexpr Entry kEntries[] = {
      {"OPTION_PAGE_SOUND", "OPTION_PAGE_SOUND_DETAIL", AddSound},
      {"OPTION_PAGE_MAP", "OPTION_PAGE_MAP_DETAIL", AddMap},
      {"OPTION_PAGE_CAMERA", "OPTION_PAGE_CAMERA_DETAIL", AddCamera},
      {"OPTION_PAGE_ACCOUNT", "OPTION_PAGE_ACCOUNT_DETAIL", AddAccountActions},
      {"OPTION_PAGE_SUPPORT", "OPTION_PAGE_SUPPORT_DETAIL", AddSupport},
  };
  OptionPage& main = AddOptionPage(room, "OPTION_CAPTION");
  main.object().SetActive(true);
  screen.m_MainPage = main;
  for (const Entry& entry : kEntries) {
    OptionPage& page = AddOptionPage(room, entry.titleId);
    AddButtonRow(*main.m_Column, {entry.titleId, entry.detailId}, Icon::Next,
                 [&screen, &page] { screen.ActivatePage(page); });
    entry.fill(screen, page);
  }
}

}  // namespace

void AddOptionSettingScreen(state::Game& game, const field::Map& map) {
  AddCreditWindow(game.tables);
  AddScreen<OptionSettingScreen>(game, map, {.name = OptionSetting::kName},
                                 {.titleId = "OPTION_CAPTION", .help = Place::Option}, FillScreen);
}

}  // namespace screens
