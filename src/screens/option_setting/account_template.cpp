#include "app/help_desk/help_desk.h"
#include "engine/canvas/layout_group.h"
#include "screens/option_setting/account_actions.h"
#include "screens/option_setting/option_rows.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using engine::Object;
using ui::theme::Icon;
using Place = app::HelpDesk::Placement;

namespace {

constexpr char kMigration[] = "OPTION_ORVELMIGRATE_PLAYER_ID_INPUT_TITLE";

// Adds the button that leads to the next page.
engine::Button& AddNext(OptionPage& page, const char* textId, std::function<void()> onClick) {
  const auto button = ui::theme::AddButton(*page.m_Column, "ButtonNext", "", ui::theme::ButtonStyle::Primary);
  button.rect.SetSizeDelta({ui::theme::kColumnWidth, ui::theme::kButtonHeight});
  button.label.object().Add<ui::Localize>(textId);
  button.button.onClick.AddFixed(std::move(onClick));
  button.button.object().Add<ui::ButtonClickSound>();
  return button.button;
}

void AddHelp(const AccountActions& account, OptionPage& page, Place place) {
  AddButtonRow(*page.m_Column, {"OPTION_HELP"}, Icon::Help,
               [desk = app::HelpDesk(account.m_Screen->game), place] { desk.ShowByPlacement(place); });
}

void AddRecoveryCode(AccountActions& account, Object& room) {
  OptionPage& page = AddOptionPage(room, "OPTION_RECOVERY_CODE");
  account.m_RecoveryCodePage = page;
  account.m_RecoveryCodeMessageText = AddTextRow(*page.m_Column);
  AddButtonRow(*page.m_Column, {"OPTION_RECOVERY_CODE_COPY"}, Icon::Copy,
               [&account] { account.OnClickCopyRecoveryCode(); });
  AddButtonRow(*page.m_Column, {"OPTION_RECOVERY_CODE_NEW", "OPTION_RECOVERY_CODE_NEW_DETAIL"}, Icon::Again,
               [&account] { account.OnClickNewRecoveryCode(); });
  AddHelp(account, page, Place::TakeOverAccount);
}

void AddMigration(AccountActions& account, Object& room) {
  OptionPage& confirm = AddOptionPage(room, kMigration);
  account.m_MigrateConfirmPage = confirm;
  account.m_MigrateTermText = AddTextRow(*confirm.m_Column);
  account.m_MigrateTermText->SetAnchor(engine::TextAnchor::MiddleLeft);  // it is a list
  account.m_MigrateConfirmToggle = AddToggleRow(*confirm.m_Column, {"OPTION_MIGRATE_AGREE"});
  account.m_MigrateConfirmButton =
      AddNext(confirm, "SYSTEM_BUTTON_NEXT", [&account] { account.OnClickMigrateConfirm(); });
  AddHelp(account, confirm, Place::PredecessorMigration);

  OptionPage& id = AddOptionPage(room, kMigration);
  account.m_MigrateIdPage = id;
  ui::ShowMarkedUp(AddTextRow(*id.m_Column), ui::ClientText("OPTION_MIGRATE_ID"));
  account.m_InputFieldPlayerId = ui::theme::AddInputField(*id.m_Column, "PlayerId");
  ui::theme::TakeCode(*account.m_InputFieldPlayerId);
  auto& fieldSize = account.m_InputFieldPlayerId->object().Add<engine::LayoutElement>();
  fieldSize.SetPreferred(1, ui::theme::kButtonHeight);
  account.m_MigratePlayerIdButton =
      AddNext(id, "SYSTEM_BUTTON_NEXT", [&account] { account.OnClickMigratePlayerId(); });

  OptionPage& check = AddOptionPage(room, kMigration);
  account.m_MigrateCheckPage = check;
  account.m_MigrateCheckText = AddTextRow(*check.m_Column);
  AddNext(check, "OPTION_MIGRATE_GO", [&account] { account.OnClickMigrateCheck(); });
}

}  // namespace

void AddAccountActions(OptionSettingScreen& screen, OptionPage& page) {
  auto& account = page.object().Add<AccountActions>();
  account.m_Screen = screen;
  Object& column = *page.m_Column;
  account.m_TextPaidWalkStone = AddValueRow(column, {"OPTION_PAID_STONES"});
  account.m_TextFreeWalkStone = AddValueRow(column, {"OPTION_FREE_STONES"});
  AddButtonRow(column, {"OPTION_PURCHASE_HELP"}, Icon::Help,
               [desk = app::HelpDesk(screen.game)] { desk.ShowByPlacement(Place::PurchaseInfo); });
  AddButtonRow(column, {"OPTION_RECOVERY_CODE", "OPTION_RECOVERY_CODE_DETAIL"}, Icon::Person,
               [&account] { account.ShowRecoveryCode(); });
  account.m_MigrateButton =
      AddButtonRow(column, {kMigration}, Icon::Next, [&account] { account.OnClickMigrate(); });
  AddButtonRow(column, {"OPTION_USER_ID", "OPTION_USER_ID_DETAIL"}, Icon::Copy,
               [&account] { account.OnClickCopyUserID(); });
  account.m_FullDownloadButton = AddButtonRow(column, {"OPTION_FULL_DOWNLOAD", "OPTION_FULL_DOWNLOAD_DETAIL"},
                                              Icon::Again, [&account] { account.OnClickFullDownload(); });
  Object& room = *page.object().parent();
  AddRecoveryCode(account, room);
  AddMigration(account, room);
}

}  // namespace screens
