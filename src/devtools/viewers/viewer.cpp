#include "devtools/viewers/viewer.h"

#include "ui/lists/scroll_column.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/safe_area.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kSheet = 440, kTabs = 60, kStep = 60;

// Adds a room below the tab that opens it.
Object& AddTabRoom(Object& sheet, const char* name, Toggle& toggle) {
  Object& room = Object::Create(name, &sheet);
  RectOf(room).Fill(0, theme::kRadius, 0, kTabs + 2 * theme::kGap);
  room.SetActive(toggle.isOn());
  toggle.onValueChanged.AddFixed([&room](bool isOn) { room.SetActive(isOn); });
  return room;
}

}  // namespace

void Viewer::SetUp() {
  m_Selector->onChoose = [this](int index) { Show(index); };
  List();
  // Hides the tab of the settings if there are none.
  m_SettingsTitle->object().parent()->SetActive(!m_Settings->m_Column->children().empty());
}

void Viewer::List() {
  std::vector<std::string> names = Names();
  m_Selector->SetNames(std::move(names), Ways());
}

void FillWithWords(TextViewer& viewer) {
  Object& room = Object::Create("Page", &*viewer.m_Room);
  RectOf(room).Fill(0, kStep + theme::kRadius + 2 * theme::kGap, 0, 0);  // room for the buttons below
  Object& column = ui::AddScrollColumn(room);
  Text& words = theme::AddText(column, "Words", "", theme::kSmallSize, theme::kInk, TextAnchor::UpperLeft);
  words.rect().SetSizeDelta({theme::kColumnWidth, 0});
  words.SetLeastFontSize(0);
  viewer.m_Words = words;
}

void BuildViewer(Viewer& viewer, Object& room, const std::string& title) {
  Object& above = Object::Create("Above", &room);
  RectOf(above).Fill(0, kSheet - theme::kRadius, 0, theme::kBarHeight);
  viewer.m_Room = above;
  const theme::TitleBar bar = theme::AddTitleBar(room);
  bar.title.SetText(title);
  bar.back.onClick.AddFixed([&viewer] { viewer.OnClickBack(); });

  Object& sheet = theme::AddCard(room, "Sheet", {}).object();
  RectOf(sheet).SetPivot({.5f, 0});
  RectOf(sheet).SetAnchors({0, 0}, {1, 0});
  RectOf(sheet).SetSizeDelta({0, kSheet + theme::kRadius});  // hides the round lower corners
  RectOf(sheet).SetAnchoredPosition(glm::vec2(0, -theme::kRadius));
  Image& below = theme::AddArea(room, "BelowSheet", {}, theme::kPaper, 0);  // covers the part below the sheet
  below.rect().SetPivot({.5f, 1});
  below.rect().SetAnchors({0, 0}, {1, 0});
  below.rect().SetSizeDelta({0, 0});
  below.object().Add<ui::SafeAreaFooter>();
  const auto tabs = theme::AddTabs(sheet, "Tabs", {"Choose", "Change"});
  RectOf(*tabs[0].toggle.object().parent())
      .Place({.5f, 1}, {0, -theme::kGap - kTabs / 2}, {theme::kColumnWidth, kTabs});
  viewer.m_Selector = AddSelector(AddTabRoom(sheet, "Choose", tabs[0].toggle));
  Object& settings = AddTabRoom(sheet, "Change", tabs[1].toggle);
  viewer.m_SettingsTitle = tabs[1].label;
  viewer.m_Settings = AddPage(settings, "Settings");
  viewer.m_Settings->object().SetActive(true);

  for (const auto& [name, icon, side] :
       {std::tuple("ButtonPrevious", theme::Icon::Back, 0), std::tuple("ButtonNext", theme::Icon::Next, 1)}) {
    const int by = side == 0 ? -1 : 1;
    Button& button = theme::AddIconButton(room, name, icon, kStep);
    RectOf(button.object())
        .Place({side, 0}, {-by * (theme::kGap + kStep / 2), kSheet + theme::kGap + kStep / 2},
               glm::vec2(kStep));
    button.onClick.AddFixed([&viewer, by] { viewer.m_Selector->Step(by); });
  }
}

}  // namespace devtools
