#pragma once

#include "engine/canvas/names.h"
#include "screens/option_setting/option_setting_screen.h"

namespace masterdata {
enum class TermsType : std::int8_t;
}

namespace screens {

// The settings for the account and the data on this device: a full download, a code that moves the player to
// another device, and taking over a player's record from the earlier app.
class AccountActions : public engine::Component {
 public:
  engine::Wired<OptionSettingScreen> m_Screen{"m_Screen"};

  engine::Wired<engine::Text> m_TextPaidWalkStone{"m_TextPaidWalkStone"},
      m_TextFreeWalkStone{"m_TextFreeWalkStone"};
  void OnClickCopyUserID();

  engine::Wired<engine::Button> m_FullDownloadButton{"m_FullDownloadButton"};  // active if files are missing
  void OnClickFullDownload();

  // -- The code for another device
  engine::Wired<OptionPage> m_RecoveryCodePage{"m_RecoveryCodePage"};
  engine::Wired<engine::Text> m_RecoveryCodeMessageText{"m_RecoveryCodeMessageText"};
  void ShowRecoveryCode();
  void OnClickCopyRecoveryCode();
  void OnClickNewRecoveryCode();

  // -- The earlier app, page after page: its terms, the player's id there, and what was found
  engine::Wired<engine::Button> m_MigrateButton{"m_MigrateButton"};  // works only once per player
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

  std::string migratePlayerId_;  // id of the player in the earlier app, after the check
  std::uint64_t answerListener_ = 0;
};

// Fills the account page, and adds the pages that its buttons open.
void AddAccountActions(OptionSettingScreen& screen, OptionPage& page);

}  // namespace screens
