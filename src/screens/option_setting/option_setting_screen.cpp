#include "screens/option_setting/option_setting_screen.h"

namespace App::Sequence {

void OptionSettingScreen::SetUp() { m_Pages = {engine::Ref<OptionPage>(*m_MainPage)}; }

void OptionSettingScreen::ActivatePage(OptionPage& page) {
  m_Pages.emplace_back(page);
  ShowTitle();
  m_View->Hold();
  page.Open([this] { m_View->Release(); });
}

void OptionSettingScreen::DeactivatePage() {
  OptionPage& closed = page();
  m_Pages.pop_back();
  ShowTitle();
  m_View->Hold();
  closed.Close([this] { m_View->Release(); });
}

void OptionSettingScreen::ShowTitle() { m_View->m_TextTitle->SetId(page().m_TitleId); }

void OptionSettingScreen::OnClickBack() {
  if (m_View->isHeld()) return;
  if (m_Pages.size() > 1) return DeactivatePage();
  if (std::exchange(m_IsDirty, false)) Work::UserData::instance().Save();
  Back();
}

}  // namespace App::Sequence
