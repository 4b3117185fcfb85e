#include "screens/status/appeal_edit_window.h"

#include <fmt/format.h>

#include "engine/canvas/layout_group.h"
#include "masterdata/tables/system.h"
#include "state/game/reading/reading.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/text/text_tag.h"
#include "ui/theme/building.h"
#include "ui/widgets/game_picture.h"

namespace screens {

using namespace engine;
using ui::SoundSetting;
namespace theme = ui::theme;

namespace {

constexpr float kRowWidth = theme::kPanelWidth - 2 * theme::kMargin, kRowHeight = 84;

class AppealEditIcon : public Component {
 public:
  Wired<ui::GamePicture> m_AppealIcon{"m_AppealIcon"};
  Wired<Text> m_TextTitle{"m_TextTitle"}, m_TextNum{"m_TextNum"};
  Wired<Object> m_ToggleOnBase{"m_ToggleOnBase"};
  std::function<void()> onClickBase;

  void Setup(const AppealWork::Content& content, std::function<void()> onClick) {
    onClickBase = std::move(onClick);
    m_AppealIcon->Show(ui::GamePicture::Kind::Appeal, PictureOf(*content.appeal));
    m_TextTitle->SetText(ui::TextTag::Replace(*m_TextTitle, state::ServerText(content.appeal->textId)));
    m_ToggleOnBase->SetActive(content.place > 0);
    m_TextNum->SetText(fmt::to_string(content.place));
  }
};

void BuildIcon(Object& row) {
  constexpr float kPicture = 68, kMark = 40, kLeft = kPicture + 2 * theme::kGap;
  auto& icon = row.Add<AppealEditIcon>();
  Image& area = theme::AddArea(row, "Area", {});
  area.rect().Fill();
  Object& o = area.object();
  icon.m_AppealIcon = ui::AddGamePicture(o, kPicture);
  icon.m_AppealIcon->rect().Place({0, .5f}, {theme::kGap + kPicture / 2, 0}, glm::vec2(kPicture));
  icon.m_TextTitle = theme::AddText(o, "Title", "", theme::kTextSize, theme::kInk, TextAnchor::MiddleLeft);
  icon.m_TextTitle->rect().Fill(kLeft, 0, kMark + 2 * theme::kGap, 0);
  // The mark is an empty ring until the badge has a number.
  const auto place = [&](Image& image) {
    image.rect().Place({1, .5f}, {-theme::kGap - kMark / 2, 0}, glm::vec2(kMark));
    image.SetTakesHits(false);
  };
  place(theme::AddShape(o, "Ring", {}, theme::RoundedLine(kMark / 2), theme::kInkSoft));
  Image& mark = theme::AddArea(o, "ToggleOnBase", {}, theme::kAccent, kMark / 2);
  place(mark);
  icon.m_ToggleOnBase = mark.object();
  icon.m_TextNum = theme::AddText(mark.object(), "Num", "", theme::kTextSize, theme::kOnColour);
  icon.m_TextNum->rect().Fill();
  theme::Embolden(*icon.m_TextNum);
  theme::AddControl<Button>(o).onClick.AddFixed([&icon] { icon.onClickBase(); });
}

// Returns the height of the list: it must fit on the screen, and a short one should still look like a list.
float HeightOf(int rows) {
  constexpr float kSpacing = ui::ListLook().spacing;
  return std::clamp(static_cast<float>(rows) * (kRowHeight + kSpacing), 2 * kRowHeight, 500.f);
}

}  // namespace

void AppealEditWindow::Show(AppealWork appeals, OnDecide onDecide) {
  auto& window = Make<AppealEditWindow>();
  window.appeals_ = std::move(appeals);
  window.onDecide_ = std::move(onDecide);
  const auto count = static_cast<int>(window.appeals_.contents().size());
  window.m_List->object().parent()->Get<LayoutElement>()->SetMinimum(1, HeightOf(count));
  window.m_List->Show<AppealEditIcon>(count, [&window](AppealEditIcon& icon, int index) {
    icon.Setup(window.appeals_.contents()[index], [&window, index] { window.OnClickIcon(index); });
  });
  window.SetSelectCountText();
  window.PlayDelaySound(SoundSetting::Type::Info);
  window.Open(SoundSetting::Type::Open);
}

void AppealEditWindow::OnClickIcon(int index) {
  if (!appeals_.SwitchSelect(index)) return SoundSetting::PlaySound(SoundSetting::Type::Fail);
  SoundSetting::PlaySound(SoundSetting::Type::Decide);
  m_List->Refresh();  // other badges may have a new number
  SetSelectCountText();
}

void AppealEditWindow::OnClickDecide() {
  Decide([this] { onDecide_(appeals_.GetSelectedIds()); });
}

void AppealEditWindow::SetSelectCountText() {
  const int count = appeals_.GetSelectedCount(), most = appeals_.selectMax();
  const char* id = count < most ? "APPEAL_SELECT_COUNT" : "APPEAL_SELECT_COUNT_MAX";
  m_SelectCountText->SetText(ui::TextTag::Replace(
      *m_SelectCountText,
      ui::TextTag::ReplaceValue(ui::ClientText(id), fmt::to_string(count), fmt::to_string(most))));
}

void AddAppealEditWindow() {
  ui::AddDialog<AppealEditWindow>({}, [](AppealEditWindow& w, ui::DialogFrame& f) {
    f.AddTitle("APPEAL_EDIT_TITLE");
    w.m_SelectCountText = f.AddText();
    Object& row = f.AddRow("ListRow", HeightOf(0));
    w.m_List = ui::AddList(
        row, {.rowHeight = kRowHeight, .emptyTextId = "APPEAL_EDIT_EMPTY", .width = kRowWidth}, BuildIcon);
    RectOf(w.m_List->object()).Fill(-theme::kGap, 0, -theme::kGap, 0);  // the scrollbar is beside the rows
    f.AddButton("SYSTEM_BUTTON_CANCEL", {theme::ButtonStyle::Secondary, SoundSetting::Type::Close},
                [&w] { w.OnClickCancel(); });
    f.AddButton("SYSTEM_BUTTON_COMPLETE", {theme::ButtonStyle::Primary, SoundSetting::Type::Decide2},
                [&w] { w.OnClickDecide(); });
  });
}

}  // namespace screens
