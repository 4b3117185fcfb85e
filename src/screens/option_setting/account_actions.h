#pragma once

#include "engine/canvas/names.h"
#include "screens/option_setting/option_setting_screen.h"

namespace masterdata {
enum class TermsType : std::int8_t;
}

namespace screens {

// What the settings do with the account and the data on this device: everything is downloaded at once, a code
// takes the player to another device, and a record of the earlier app comes here.
class AccountActions : public engine::Component {
 public:
  engine::Wired<OptionSettingScreen> m_Screen{"m_Screen"};

  engine::Wired<engine::Text> m_TextPaidWalkStone{"m_TextPaidWalkStone"},
      m_TextFreeWalkStone{"m_TextFreeWalkStone"};
  void OnClickCopyUserID();

  engine::Wired<engine::Button> m_FullDownloadButton{"m_FullDownloadButton"};  // while there is anything
  void OnClickFullDownload();

  // -- The code for another device
  engine::Wired<OptionPage> m_RecoveryCodePage{"m_RecoveryCodePage"};
  engine::Wired<engine::Text> m_RecoveryCodeMessageText{"m_RecoveryCodeMessageText"};
  void ShowRecoveryCode();
  void OnClickCopyRecoveryCode();
  void OnClickNewRecoveryCode();

  // -- The earlier app, page after page: its terms, the player's id there, and what was found
  engine::Wired<engine::Button> m_MigrateButton{"m_MigrateButton"};  // once in a player's life
  engine::Wired<OptionPage> m_MigrateConfirmPage{"m_MigrateConfirmPage"};
  engine::Wired<engine::Text> m_MigrateTermText{"m_MigrateTermText"};
  engine::Wired<engine::Toggle> m_MigrateConfirmToggle{"m_MigrateConfirmToggle"};
  engine::Wired<engine::Button> m_MigrateConfirmButton{"m_MigrateConfirmButton"};
  void OnClickMigrate();

  engine::Wired<OptionPage> m_MigrateIdPage{"m_MigrateIdPage"};
  engine::Wired<engine::InputField> m_InputFieldPlayerId{"m_InputFieldPlayerId"};
  engine::Wired<engine::Button> m_MigratePlayerIdButton{"m_MigratePlayerIdButton"};
  void OnClickMigrateConfirm();

  engine::Wired<OptionPage> m_MigrateCheckPage{"m_MigrateCheckPage"};
  engine::Wired<engine::Text> m_MigrateCheckText{"m_MigrateCheckText"};
  void OnClickMigratePlayerId();
  void OnClickMigrateCheck();

  void OnStart() override;
  void OnDestroy() override;

 private:
  void ShowState();
  std::string TermsOf(masterdata::TermsType type) const;
  void ShowIdFailure(const std::string& code);
  void EndMigration();

  std::string migratePlayerId_;  // the one that was checked
  std::uint64_t answerListener_ = 0;
};

// Fills the page of the account, and adds the pages that it leads to behind it.
void AddAccountActions(OptionSettingScreen& screen, OptionPage& page);

}  // namespace screens
