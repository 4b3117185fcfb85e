#include <algorithm>

#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "engine/scene/catalogue.h"
#include "ui/lists/list_view.h"
#include "ui/lists/paged_list.h"
#include "ui/roots/ui_root.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/templates.h"

namespace App::DevTools {

using namespace engine;
using namespace UI;

namespace {

// Makes one child, which has the widget's size. What can be pressed is shown pressed and disabled too.
struct Widget {
  const char* name;
  std::function<void(Object& parent)> make;
};

std::vector<Widget> Widgets() {
  using namespace Theme;
  const auto button = [](ButtonStyle style) {
    return [style](Object& o) { AddButton(o, "Button", Say("さんぽに行く", "Take a walk"), style); };
  };
  return {
      {"AddButton: primary", button(ButtonStyle::Primary)},
      {"secondary", button(ButtonStyle::Secondary)},
      {"danger", button(ButtonStyle::Danger)},
      {"AddIconButton", [](Object& o) { AddIconButton(o, "Button", Icon::Menu); }},
      {"AddToggle: off", [](Object& o) { AddToggle(o, "Toggle"); }},
      {"on", [](Object& o) { AddToggle(o, "Toggle").SetSilently(true); }},
      {"AddSwitch: off", [](Object& o) { AddSwitch(o, "Switch"); }},
      {"on", [](Object& o) { AddSwitch(o, "Switch").Set(true, false); }},
      {"AddProgressBar", [](Object& o) { AddProgressBar(o, "Bar", 200).Set(.4f); }},
      {"AddSlider", [](Object& o) { AddSlider(o, "Slider").Set(.6f); }},
      {"AddTile, AddBadge",
       [](Object& o) {
         const auto tile = AddTile(o, "Tile", Icon::Gift, Say("プレゼント", "Present box"));
         AddBadge(tile.rect.object()).SetText("12");
       }},
      {"AddCounter", [](Object& o) { AddCounter(o, Icon::Stone).number.SetText("12,345"); }},
      {"AddTabs",
       [](Object& o) {
         AddTabs(o, "Tabs", {Say("すべて", "All"), Say("スポット", "Places"), Say("イベント", "Events")});
       }},
      {"AddInputField", [](Object& o) { AddInputField(o, "Input", Say("名前を入力", "Enter your name")); }},
      {"with a text that is too long for it",
       [](Object& o) {
         AddButton(o, "Button",
                   Say("とても長い名前のさんぽコースを歩く", "Walk the course with the long name"),
                   ButtonStyle::Primary);
       }},
      {"AddCard",
       [](Object& o) {
         AddCard(o, "Card", {220, 100});
       }},
      {"AddEmptyState",
       [](Object& o) {
         AddEmptyState(o, Icon::Mail, Say("まだお知らせはありません。", "There is no news yet."));
       }},
  };
}

// ---- Pages of their own

struct Row : Component {
  Ref<Text> title, detail, value;
};

void BuildRow(Object& o) {
  const auto parts = Theme::AddListRow(o);
  Row& row = o.Add<Row>();
  row.title = parts.title;
  row.detail = parts.detail;
  row.value = parts.value;
}

void ShowList(int count) {
  Ref<ListView> list;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(Theme::kPaper);
    Theme::AddTitleBar(page).title.SetText(Say("プレゼントボックス", "Present box"));
    Object& room = Object::Create("Room", &page);
    RectOf(room).Fill(0, 0, 0, Theme::kBarHeight + Theme::kGap);
    list = AddList(room, {}, BuildRow);
    list->m_EmptyMessage->SetText(Say("プレゼントはありません。", "There are no presents."));
  });
  list->Show<Row>(count, [](Row& row, int index) {
    row.title->SetText(
        index == 1 ? Say("とても長い名前のついた元気のドリンク", "A drink that has a rather long name")
                   : Say("元気のドリンク", "Energy drink"));
    row.detail->SetText(Say("あと3日", "3 days left"));
    row.value->SetText("× " + std::to_string(index * index + 1));
  });
}

void ShowSortFilter() {
  SortFilter& filter = MakeSortFilter(*UIRoot::FindRoot("Root Foreground"), 5);
  filter.ActivateButton(0, "SYSTEM_SORT_ARRIVAL");
  filter.ActivateButton(1, "SYSTEM_SORT_GEM_PRIO");
  filter.SetOn(1);
  filter.Open();
}

struct Icon : Component {};

void ShowPagedList() {
  Ref<PagedList> list;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(Theme::kPaper);
    list = AddPagedList(page, {.size = {420, 420}, .cell = {140, 140}}, [](Object& cell) {
      cell.Add<Icon>();
      Theme::AddArea(cell, "Area", {}, Theme::Rgb(0xE3F1E6), Theme::kRadius).rect().Fill(4, 4, 4, 4);
      Theme::AddIcon(cell, Theme::Icon::Person, Theme::kPrimary, 64);
    });
  });
  list->Show<Icon>(14, [](Icon&, int) {});
  list->m_DragPageScrollRect->SetPage(1, true);
}

// ---- Laying them out

constexpr glm::vec2 kPage{540, 960};
constexpr float kEdge = 20, kSpace = 12, kCaption = 18, kLeastWidth = 120;

enum class Look { Normal, Pressed, Disabled };

void Put(Selectable& control, Look look) {
  PointerEvent press;
  if (look == Look::Pressed) control.OnPointerDown(press);
  if (look == Look::Disabled) control.SetInteractable(false);
}

// A widget by its upper left corner on a page, with its states below each other.
struct Block {
  Widget widget;
  std::vector<Look> looks;
  glm::vec2 size;
  glm::vec2 place{0};

  float width() const { return std::max(size.x, kLeastWidth); }
  float height() const { return kCaption + looks.size() * (size.y + kSpace); }
  void Show(Object& page) const;
};

void Block::Show(Object& page) const {
  Text& caption = Theme::AddText(page, "Caption", widget.name, 13, Theme::kInkSoft, TextAnchor::LowerLeft);
  caption.SetWrap(false);
  caption.rect().SetPivot({0, 1});
  caption.rect().Place({0, 1}, {place.x, -place.y}, {width(), kCaption});
  float down = place.y + kCaption;
  for (const Look look : looks) {
    Object& cell = Instantiate(widget.name, &page, [&](Object& o) {
      RectOf(o).SetPivot({0, 1});
      RectOf(o).Place({0, 1}, {place.x, -down}, size);
      widget.make(o);
    });
    for (Selectable* control : cell.GetAllInChildren<Selectable>()) Put(*control, look);
    down += size.y + kSpace;
  }
}

Block Measure(Widget widget) {
  Template sample;
  sample.build = widget.make;
  Object& made = *sample.Prototype().children().front();
  std::vector looks{Look::Normal};
  made.Visit([&](Object& o) {
    const auto* control = o.Get<Selectable>();
    if (control != nullptr && control->interactable()) looks = {Look::Normal, Look::Pressed, Look::Disabled};
  });
  return {std::move(widget), looks, FindRect(made)->sizeDelta()};
}

std::vector<std::vector<Block>> LayOut() {
  std::vector<std::vector<Block>> pages(1);
  glm::vec2 at(kEdge);
  float rowHeight = 0;
  for (Widget& widget : Widgets()) {
    Block block = Measure(std::move(widget));
    if (at.x > kEdge && at.x + block.width() > kPage.x - kEdge) {
      at = {kEdge, at.y + rowHeight + kSpace};
      rowHeight = 0;
    }
    if (at.y + block.height() > kPage.y) {
      pages.emplace_back();
      at = glm::vec2(kEdge);
      rowHeight = 0;
    }
    block.place = at;
    at.x += block.width() + kSpace;
    rowHeight = std::max(rowHeight, block.height());
    pages.back().push_back(std::move(block));
  }
  return pages;
}

}  // namespace

std::vector<Exhibit> WidgetPages() {
  std::vector<Exhibit> all;
  for (const auto& blocks : LayOut()) {
    all.push_back({"Widgets " + std::to_string(all.size() + 1), [blocks] {
                     Object& page = Object::Create("Page", UIRoot::FindRoot("Root Main"));
                     RectOf(page).Place({.5f, .5f}, {}, kPage);
                     page.Add<Graphic>().SetColour(Theme::kPaper);
                     for (const Block& block : blocks) block.Show(page);
                   }});
  }
  all.push_back({"List", [] { ShowList(200); }});
  all.push_back({"List without rows", [] { ShowList(0); }});
  all.push_back({"PagedList", ShowPagedList});
  all.push_back({"SortFilter", ShowSortFilter});
  return all;
}

}  // namespace App::DevTools
