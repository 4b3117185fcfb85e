#include "screens/option_setting/credit_window.h"

#include "masterdata/store/database.h"
#include "ui/dialogs/dialog_template.h"

namespace screens {

namespace {

constexpr std::int32_t kFirstLine = 660000001;

// The column that the words stand in sets their size.
void AddLine(engine::Object& parent, const masterdata::CreditDataJp& row) {
  struct Column {
    std::string masterdata::CreditDataJp::*text;
    float size;
  };
  using Row = masterdata::CreditDataJp;
  constexpr Column kColumns[] = {{&Row::text1, 26}, {&Row::text2, 22}, {&Row::text3, 20}, {&Row::text4, 16},
                                 {&Row::text5, 16}, {&Row::text6, 16}, {&Row::text7, 16}, {&Row::text8, 16}};
  for (const auto& [text, size] : kColumns) {
    if ((row.*text).empty()) continue;
    ui::theme::AddText(parent, "Line", row.*text, size);
    return;
  }
}

}  // namespace

void CreditWindow::Show(std::function<void()> onClickClose) {
  if (FindOpen<CreditWindow>() != nullptr) return;
  auto& window = Make<CreditWindow>();
  window.m_OnClickClose = std::move(onClickClose);
  window.AddLines();
  window.Open();
}

void CreditWindow::AddLines() {
  const masterdata::Database& tables = *masterdata::Database::instance();
  for (std::int32_t id = kFirstLine; const auto row = tables.GetCreditDataJp(id); ++id)
    AddLine(*m_Lines, *row);
}

void AddCreditWindow() {
  ui::AddDialog<CreditWindow>({}, [](CreditWindow& w, ui::DialogFrame& f) {
    constexpr float kMostHeight = 560;
    f.AddTitle("OPTION_CREDIT");
    w.m_Lines = f.AddColumn(kMostHeight);
    f.AddButton("SYSTEM_BUTTON_OK", ui::theme::ButtonStyle::Primary, [&w] { w.OnClickClose(); });
  });
}

}  // namespace screens
