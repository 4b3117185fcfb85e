#include "screens/option_setting/option_setting_screen.h"
#include "save/settings.h"

#include <algorithm>

namespace screens {

void OptionSettingScreen::SetUp() { m_Pages = {engine::Ref<OptionPage>(*m_MainPage)}; }

void OptionSettingScreen::ActivatePage(OptionPage& page) {
  if (std::ranges::find(m_Pages, engine::Ref<OptionPage>(page)) != m_Pages.end()) return;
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
  if (m_SaveIn > 0) Save();
  if (m_Pages.size() > 1) return DeactivatePage();
  Back();
}

void OptionSettingScreen::OnUpdate() {
  if (m_SaveIn > 0 && (m_SaveIn -= engine::Engine::Current().clock().delta) <= 0) Save();
}

void OptionSettingScreen::Save() {
  m_SaveIn = 0;
  m_Game.save.settings.Save();
}

}  // namespace screens
