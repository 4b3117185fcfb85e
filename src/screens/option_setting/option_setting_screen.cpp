#include "screens/option_setting/option_setting_screen.h"
#include "save/settings.h"

#include <algorithm>

namespace screens {

void OptionSettingScreen::SetUp() { pages_ = {engine::Ref<OptionPage>(*m_MainPage)}; }

void OptionSettingScreen::ActivatePage(OptionPage& page) {
  if (std::ranges::find(pages_, engine::Ref<OptionPage>(page)) != pages_.end()) return;
  pages_.emplace_back(page);
  ShowTitle();
  m_View->Hold();
  page.Open([this] { m_View->Release(); });
}

void OptionSettingScreen::DeactivatePage() {
  OptionPage& closed = page();
  pages_.pop_back();
  ShowTitle();
  m_View->Hold();
  closed.Close([this] { m_View->Release(); });
}

void OptionSettingScreen::ShowTitle() { m_View->m_TextTitle->SetId(page().m_TitleId); }

void OptionSettingScreen::OnClickBack() {
  if (m_View->isHeld()) return;
  if (saveIn_ > 0) Save();
  if (pages_.size() > 1) return DeactivatePage();
  Back();
}

void OptionSettingScreen::OnUpdate() {
  if (saveIn_ > 0 && (saveIn_ -= engine::Engine::Current().clock().delta) <= 0) Save();
}

void OptionSettingScreen::Save() {
  saveIn_ = 0;
  game.save.settings.Save();
}

}  // namespace screens
