#include "screens/option_setting/credit_window.h"

#include "masterdata/store/database.h"
#include "state/game/items/reward_records.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/text/localize_manager.h"

namespace screens {

namespace {

constexpr std::int32_t kFirstEnglishLine = 660000001, kFirstJapaneseLine = 670000001;

}  // namespace

void CreditWindow::Show(std::function<void()> onClickClose) {
  if (FindOpen<CreditWindow>() != nullptr) return;
  auto& window = Make<CreditWindow>();
  window.onClickClose_ = std::move(onClickClose);
  window.AddLines();
  window.Open();
}

void CreditWindow::AddLines() {
  const bool isJapanese = ui::LocalizeManager::LanguageCode() == "ja";
  for (std::int32_t id = isJapanese ? kFirstJapaneseLine : kFirstEnglishLine;
       const auto row = tables_.GetCreditDataJp(id); ++id) {
    const state::CreditWork line(*row);
    ui::theme::AddText(*m_Lines, "Line", line.text, line.fontSize);
  }
}

void AddCreditWindow(const masterdata::Database& tables) {
  ui::AddDialog<CreditWindow>(tables, {}, [](CreditWindow& w, ui::DialogFrame& f) {
    constexpr float kMostHeight = 560;
    f.AddTitle("OPTION_CREDIT");
    w.m_Lines = f.AddColumn(kMostHeight);
    f.AddButton("SYSTEM_BUTTON_OK", ui::theme::ButtonStyle::Primary, [&w] { w.OnClickClose(); });
  });
}

}  // namespace screens
