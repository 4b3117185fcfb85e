#include "devtools/viewers/selector.h"

#include <algorithm>

#include "engine/scene/maths.h"
#include "engine/unicode/utf8.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kRow = 44, kSearch = 52;

struct NameRow : Component {
  Wired<Text> text{"text"};
  Wired<Image> area{"area"};
  int index = 0;
};

void BuildNameRow(Object& object, Selector& selector) {
  NameRow& row = object.Add<NameRow>();
  Image& area = theme::AddArea(object, "Area", {});
  area.rect().Fill();
  Text& text =
      theme::AddText(area.object(), "Text", "", theme::kSmallSize, theme::kInk, TextAnchor::MiddleLeft);
  text.rect().Fill(theme::kGap, 0, 0, 0);
  text.SetWrap(false);
  text.SetLeastFontSize(0);
  object.Add<Mask>();
  row.area = area;
  row.text = text;
  theme::AddControl<Button>(area.object()).onClick.AddFixed([&] { selector.Choose(row.index); });
}

// Normalises text for the search: upper and lower case are equal, and so are both kinds of kana.
std::u32string ForSearch(std::string_view text) {
  constexpr char32_t kToSmall = 'a' - 'A', kToHiragana = U'ァ' - U'ぁ';
  std::u32string letters = DecodeUtf8(text);
  for (char32_t& letter : letters) {
    if (letter >= 'A' && letter <= 'Z') letter += kToSmall;
    if (letter >= U'ァ' && letter <= U'ヶ') letter -= kToHiragana;
  }
  return letters;
}

}  // namespace

void Selector::SetNames(std::vector<std::string> names, int ways) {
  names_ = std::move(names);
  forSearch_.clear();
  std::ranges::transform(names_, std::back_inserter(forSearch_), ForSearch);
  ways_ = ways;
  chosen_ = -1;
  m_Search->SetSilently("");
  Search("");
}

void Selector::Search(const std::string& part) {
  found_.clear();
  const std::u32string letters = ForSearch(part);
  for (int i = 0; i < std::ssize(names_); ++i) {
    if (forSearch_[i].find(letters) != letters.npos) found_.push_back(i);
  }
  m_List->Show<NameRow>(static_cast<int>(found_.size()), [this](NameRow& row, int place) {
    row.index = found_[isDescending_ ? found_.size() - 1 - place : place];
    const bool isChosen = row.index == chosen_;
    row.text->SetText(names_[row.index]);
    row.text->SetColour(isChosen ? theme::kOnColour : theme::kInk);
    row.area->SetColour(isChosen ? theme::kPrimary : theme::kPaperDeep);
  });
}

void Selector::SetDescending(bool isDescending) {
  isDescending_ = isDescending;
  m_List->Refresh();
}

void Selector::Choose(int index) {
  chosen_ = index;
  m_List->Refresh();
  onChoose(index);
}

void Selector::Step(int by) {
  const int last = static_cast<int>(found_.size()) - 1;
  const int first = static_cast<int>(std::ranges::lower_bound(found_, ways_) - found_.begin());
  if (first > last) return;
  int next = static_cast<int>(std::ranges::find(found_, chosen_) - found_.begin()) + by;
  if (chosen_ < ways_ || next > last) next = first;
  if (next < first) next = last;
  const float place = last > 0 ? static_cast<float>(next) / static_cast<float>(last) : 0;
  if (last > 0) m_List->m_ScrollRect->SetNormalizedPosition(isDescending_ ? place : 1 - place, 1);
  Choose(found_[next]);
}

Selector& AddSelector(Object& room) {
  Selector& selector = room.Add<Selector>();
  InputField& search = theme::AddInputField(room, "Search", "Search");
  constexpr float kOrder = kSearch + theme::kGap / 2;
  RectOf(search.object())
      .Place({.5f, 1}, {-kOrder / 2, -kSearch / 2}, {theme::kColumnWidth - kOrder, kSearch});
  Button& order = theme::AddIconButton(room, "ButtonOrder", theme::Icon::Top, kSearch);
  RectOf(order.object())
      .Place({.5f, 1}, {(theme::kColumnWidth - kSearch) / 2, -kSearch / 2}, glm::vec2(kSearch));
  order.onClick.AddFixed([&selector, &order] {  // reverses the names; the arrow shows their order
    selector.SetDescending(!selector.isDescending());
    order.object().SetLocalRotation(FromEuler({0, 0, selector.isDescending() ? 0 : 180}));
  });
  order.object().SetLocalRotation(FromEuler({0, 0, 180}));
  search.onValueChanged.AddFixed([&selector](const std::string& part) { selector.Search(part); });
  selector.m_Search = search;
  Object& below = Object::Create("Names", &room);
  RectOf(below).Fill(0, 0, 0, kSearch + theme::kGap / 2);
  selector.m_List = ui::AddList(below, {.rowHeight = kRow, .spacing = 4},
                                [&selector](Object& row) { BuildNameRow(row, selector); });
  selector.m_List->m_EmptyMessage->SetText("Nothing found");
  // The names take the left side, so the button that scrolls to the top moves to the right.
  RectOf(*selector.m_List->m_ButtonTop).Place({1, 1}, {-56, -56}, glm::vec2(60));
  return selector;
}

}  // namespace devtools
