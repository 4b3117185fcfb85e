/*
 * Shows the log on the screen. CreateConsole builds a hidden sheet with a filter for each kind of
 * message, a button that clears the log, a list, and a page for a single message. The list
 * refreshes by polling: OnUpdate compares the log's edition with the last one it showed and
 * fetches the lines only if they differ. Rows refer to messages by their index in lines_, so
 * lines_ and the list have to change together.
 */
#include "devtools/console/console.h"

#include "engine/scene/catalogue.h"
#include "ui/lists/scroll_column.h"
#include "ui/roots/layers.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr int kBelowTheMenu = 65;
constexpr float kHeight = 420, kBar = 64, kRow = 40;
constexpr Colour kColours[] = {theme::kInk, theme::kAccent, theme::kDanger};  // one for each LogKind

struct Line : Component {
  Wired<Text> text{"text"};
  int index = 0;
};

void BuildLine(Object& row, Console& console) {
  Line& line = row.Add<Line>();
  Text& text = theme::AddText(row, "Text", "", theme::kLeastSize, theme::kInk, TextAnchor::MiddleLeft);
  text.rect().Fill();
  text.SetTakesHits(true);
  text.SetWrap(false);
  text.SetLeastFontSize(0);
  line.text = text;
  row.Add<Mask>();
  // The index is read at the tap, not when the row is built, so a row that OnUpdate has since
  // given another message opens the right one.
  theme::AddControl<Button>(row).onClick.AddFixed([&] { console.ShowDetail(line.index); });
}

// Adds the page that covers the list with one message; a tap closes it.
Text& AddDetail(Object& room) {
  Image& sheet = theme::AddArea(room, "Detail", {}, theme::kPaper, 0);
  sheet.rect().Fill();
  sheet.object().SetActive(false);
  Object& column = ui::AddScrollColumn(sheet.object());
  Text& text = theme::AddText(column, "Text", "", theme::kSmallSize, theme::kInk, TextAnchor::UpperLeft);
  text.rect().SetSizeDelta({theme::kColumnWidth - theme::kGap, 0});
  text.SetLeastFontSize(0);
  sheet.object().Add<Button>().onClick.AddFixed([&sheet] { sheet.object().SetActive(false); });
  return text;
}

}  // namespace

void Console::SetKindShown(LogKind kind, bool shown) {
  // Erasing first keeps a kind from being listed twice if it is switched on again.
  std::erase(kinds_, kind);
  if (shown) kinds_.push_back(kind);
  // Makes the next OnUpdate see a different edition and fetch the lines, although the log itself
  // hasn't changed.
  edition_ = -1;
}

void Console::ShowDetail(int index) {
  m_Detail->SetText(lines_.at(index).text);
  // The text lies within a scroll column, while the object to switch on is the sheet around it,
  // which is found by the button that AddDetail gave it.
  m_Detail->object().GetInParents<Button>()->object().SetActive(true);
}

void Console::OnUpdate() {
  LogKeeper& log = LogKeeper::instance();
  const int edition = log.edition();
  // exchange stores the new edition and returns the old one, so this line both remembers and
  // compares.
  if (std::exchange(edition_, edition) == edition) return;
  lines_ = log.Lines(kinds_);
  m_List->Show<Line>(static_cast<int>(lines_.size()), [this](Line& line, int index) {
    line.index = index;
    // A row shows only the first line of a message. Without a line break, find returns npos and
    // substr keeps the whole text.
    line.text->SetText(lines_[index].text.substr(0, lines_[index].text.find('\n')));
    line.text->SetColour(kColours[static_cast<int>(lines_[index].kind)]);
  });
}

Console& CreateConsole() {
  Object& root = Instantiate("Console", nullptr, [](Object& object) {
    ui::AddScreenCanvas(object, kBelowTheMenu);
    Console& console = object.Add<Console>();
    Image& sheet = theme::AddArea(object, "Sheet", {}, theme::kGlass, 0);
    sheet.rect().SetPivot({0, 0});
    sheet.rect().Place({0, 0}, {}, {ui::kScreenSize.x, kHeight});

    // Each filter takes 140 units, so the toggles stand at 30, 170 and 310, with their labels 80
    // further right.
    float x = 30;
    for (const auto& [kind, words] :
         {std::pair(LogKind::Info, "Info"), std::pair(LogKind::Warning, "Warnings"),
          std::pair(LogKind::Error, "Errors")}) {
      Toggle& toggle = theme::AddToggle(sheet.object(), words);
      RectOf(toggle.object()).Place({0, 1}, {x, -kBar / 2}, glm::vec2(40));
      // Sets the switch without calling SetKindShown while the console is still being built.
      toggle.SetSilently(true);
      toggle.onValueChanged.AddFixed(
          [&console, kind = kind](bool isOn) { console.SetKindShown(kind, isOn); });
      Text& label = theme::AddText(sheet.object(), "Text", words, theme::kSmallSize,
                                   kColours[static_cast<int>(kind)], TextAnchor::MiddleLeft);
      label.rect().Place({0, 1}, {x + 80, -kBar / 2}, {110, 40});
      x += 140;
    }
    Button& clear = theme::AddIconButton(sheet.object(), "Clear", theme::Icon::Bin, 48);
    RectOf(clear.object()).Place({1, 1}, {-96, -kBar / 2}, glm::vec2(48));
    clear.onClick.AddFixed([] { LogKeeper::instance().Clear(); });
    Button& close = theme::AddIconButton(sheet.object(), "Close", theme::Icon::Close, 48);
    RectOf(close.object()).Place({1, 1}, {-36, -kBar / 2}, glm::vec2(48));
    close.onClick.AddFixed([&console] { console.SetShown(false); });

    Object& room = Object::Create("Room", &sheet.object());
    RectOf(room).Fill(0, 0, 0, kBar);
    console.m_List = ui::AddList(room, {.rowHeight = kRow, .spacing = 0, .isOneColumn = true},
                                 [&console](Object& row) { BuildLine(row, console); });
    console.m_Detail = AddDetail(room);
  });
  root.KeepAlive();
  root.SetActive(false);
  return *root.Get<Console>();
}

}  // namespace devtools
