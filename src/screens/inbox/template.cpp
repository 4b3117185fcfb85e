#include "screens/destinations/inbox.h"
#include "screens/inbox/inbox_screen.h"
#include "screens/kit/screen_template.h"
#include "ui/text/localize.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kTabHeight = 60, kLineHeight = 56, kDeskHeight = theme::kButtonHeight + 2 * theme::kGap;

void AddBoxTabs(InboxScreen& screen, Object& room) {
  const auto tabs = theme::AddTabs(room, "Tabs", std::vector<std::string>(kBoxes));
  RectOf(*tabs[0].toggle.object().parent())
      .Place({.5f, 1}, {0, -kTabHeight / 2}, {theme::kColumnWidth, kTabHeight});
  for (int i = 0; i < kBoxes; ++i) {
    tabs[i].label.object().Add<ui::Localize>(kBox[i].tabTextId);
    tabs[i].toggle.onValueChanged.AddFixed([&screen, i](bool isOn) {
      if (isOn) screen.OnClickTab(i);
    });
    screen.m_Tabs.push_back({tabs[i].toggle, theme::AddBadge(tabs[i])});
  }
}

// Adds the line with the number of letters and the button for their order.
void AddLine(InboxScreen& screen, Object& room) {
  constexpr float kSort = 230;
  Object& line = Object::Create("Line", &room);
  RectOf(line).Place({.5f, 1}, {0, -kTabHeight - theme::kGap / 2 - kLineHeight / 2},
                     {theme::kColumnWidth, kLineHeight});
  screen.m_TextCount =
      theme::AddText(line, "TextCount", "", theme::kSmallSize, theme::kInkSoft, TextAnchor::MiddleLeft);
  screen.m_TextCount->rect().Fill(theme::kGap, 0, kSort, 0);
  const auto sort = theme::AddButton(line, "ButtonSort", "");
  sort.rect.Place({1, .5f}, {-kSort / 2, 0}, {kSort, 48});
  sort.label.SetFontSize(theme::kSmallSize);
  sort.button.onClick.AddFixed([&screen] { screen.OnClickSort(); });
  screen.m_ButtonSort = sort.button;
  screen.m_TextSort = sort.label;
}

void Build(InboxScreen& screen, Object& room) {
  AddBoxTabs(screen, room);
  AddLine(screen, room);
  Object& list = Object::Create("ListRoom", &room);
  RectOf(list).Fill(0, kDeskHeight, 0, kTabHeight + kLineHeight + theme::kGap);
  screen.m_List =
      ui::AddList(list, {.rowHeight = kLetterRowHeight, .emptyTextId = kBox[0].emptyTextId}, BuildLetterRow);
  const auto all = theme::AddButton(room, "ButtonTakeAll", "", theme::ButtonStyle::Primary);
  all.rect.Place({.5f, 0}, {0, kDeskHeight / 2}, {theme::kColumnWidth, theme::kButtonHeight});
  all.label.object().Add<ui::Localize>("INBOX_TAKE_ALL");
  all.button.onClick.AddFixed([&screen] { screen.OnClickTakeAll(); });
  all.button.object().Add<ui::ButtonClickSound>();
  screen.m_ButtonTakeAll = all.button;
}

}  // namespace

void AddInboxScreens(state::Game& game, const field::Map& map) {
  for (int box = 0; box < kBoxes; ++box) {
    AddScreen<InboxScreen>(game, map,
                           {.name = box == 0 ? MyMessageBox::kName : PresentBox::kName, .showsField = true},
                           {.titleId = "INBOX_TITLE", .help = app::HelpDesk::Placement::PresentBox},
                           [box](InboxScreen& screen, Object& room) {
                             screen.m_Box = box;
                             Build(screen, room);
                           });
  }
}

}  // namespace screens
