#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "engine/render/screenshot.h"
#include "engine/scene/catalogue.h"
#include "field/effects/popup_label_manager.h"
#include "ui/lists/list_view.h"
#include "ui/lists/page_scroll_rect.h"
#include "ui/lists/paged_list.h"
#include "ui/roots/ui_root.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/numbers_image.h"
#include "ui/widgets/numbers_mesh.h"
#include "ui/widgets/templates.h"

namespace devtools {

using namespace engine;
using namespace ui;

namespace {

struct Row : Component {
  Ref<Text> title, detail, value;
};

void BuildRow(Object& o) {
  const auto parts = ui::theme::AddListRow(o);
  Row& row = o.Add<Row>();
  row.title = parts.title;
  row.detail = parts.detail;
  row.value = parts.value;
}

void ShowList(int count) {
  Ref<ListView> list;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    ui::theme::AddTitleBar(page).title.SetText(Say("プレゼントボックス", "Present box"));
    Object& room = Object::Create("Room", &page);
    RectOf(room).Fill(0, 0, 0, ui::theme::kBarHeight + ui::theme::kGap);
    list = AddList(room, {}, BuildRow);
    list->m_EmptyMessage->SetText(Say("プレゼントはありません。", "There are no presents."));
  });
  list->Show<Row>(count, [](Row& row, int index) {
    row.title->SetText(
        index == 1 ? Say("とても長い名前のついた元気のドリンク", "A drink that has a rather long name")
                   : Say("元気のドリンク", "Energy drink"));
    row.detail->SetText(Say("あと3日", "3 days left"));
    ui::theme::StackWords(*row.title, *row.detail);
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

void ShowPagedList(int count) {
  Ref<PagedList> list;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    list = AddPagedList(page, {.size = {420, 420}, .cell = {140, 140}}, [](Object& cell) {
      cell.Add<Icon>();
      ui::theme::AddArea(cell, "Area", {}, ui::theme::kPrimaryPale, ui::theme::kRadius)
          .rect()
          .Fill(4, 4, 4, 4);
      ui::theme::AddIcon(cell, ui::theme::Icon::Person, ui::theme::kPrimary, 64);
    });
  });
  list->Show<Icon>(count, [](Icon&, int) {});
  list->m_DragPageScrollRect->SetPage(1, true);
}

// Shows nine pages, with the middle one and parts of its neighbours in view.
void ShowPageScrollRect() {
  constexpr float kPage = 300;
  constexpr int kPages = 3;
  Ref<PageScrollRect> pages;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    Object& room = Object::Create("Room", &page);
    RectOf(room).SetSizeDelta(glm::vec2(kPage));
    room.Add<GraphicCast>();
    pages = room.Add<PageScrollRect>();
    Object& grid = Object::Create("Grid", &room);
    RectOf(grid).SetSizeDelta(glm::vec2(kPage * kPages));
    for (int i = 0; i < kPages * kPages; ++i) {
      Image& area = ui::theme::AddArea(grid, "Area", glm::vec2(kPage - 12), ui::theme::kPrimaryPale);
      area.rect().SetAnchoredPosition(glm::vec2(i % kPages - 1, 1 - i / kPages) * kPage);
      ui::theme::AddTitle(area.object(), "Number", std::to_string(i + 1));
    }
    pages->content = RectOf(grid);
  });
  pages->SetMoveHorizontalPage(1);
  pages->SetMoveVerticalPage(1);
}

std::vector<LinkSection> Sections() {
  return {{Say("はじめに", "First steps"), {Say("歩く", "Walking")}},
          {Say("ブロック", "Blocks"), {Say("塗る", "Painting"), Say("育てる", "Growing")}},
          {Say("困ったとき", "When something is wrong"), {Say("位置", "Position")}}};
}

// Shows the menu while a finger slides from the first section to an entry of the second.
void ShowSlidingMenu() {
  Ref<SlidingLinkMenu> menu;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    menu = AddAccordion(page, "Menu", Sections(), true).object().Get<SlidingLinkMenu>();
    RectOf(menu->object()).Place({.5f, 1}, {0, -ui::theme::kMargin}, {ui::theme::kColumnWidth, 0});
  });
  LinkButton& section = *menu->m_Buttons[1];
  PointerEvent finger;
  finger.pressed = finger.hovered = section.object();
  menu->OnInitializePotentialDrag(finger);
  section.m_Children[0]->OnPointerEnter(finger);
}

void ShowAccordion() {
  Ref<LinkMenu> menu;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    menu = AddAccordion(page, "Menu", Sections());
    RectOf(menu->object()).Place({.5f, 1}, {0, -ui::theme::kMargin}, {ui::theme::kColumnWidth, 0});
  });
  menu->m_Buttons[1]->Toggle();
}

// Shows a number on the canvas, and one in the world, seen by a camera from above.
void ShowNumbers() {
  const auto numerals = ui::theme::DrawNumerals(ui::theme::kAccent, ui::theme::Icon::Star);
  Ref<NumbersMesh> number;
  Ref<Screenshot> eye;
  Ref<RawImage> seen;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    auto& flat = Object::Create("NumbersImage", &page).Add<NumbersImage>();
    flat.rect().Place({.5f, 1}, {0, -80}, {400, 60});
    flat.SetNumberSprites(numerals);
    flat.m_Space = -ui::theme::kNumeralRim;
    flat.SetDigit(8, true);
    flat.SetValue(1234567);
    seen = Object::Create("Seen", &page).Add<RawImage>();
    seen->rect().Fill(40, 40, 40, 160);

    Object& object = Object::Create("NumbersMesh", &page);
    number = field::BuildPopupLabel(object, numerals);
    number->m_Scale *= 3;  // enlarged for the small picture
    Object& camera = Object::Create("Eye", &page);
    camera.Add<Camera>();
    eye = camera.Add<Screenshot>();
  });
  number->Setup(890, {0, 0, 0}, nullptr);
  eye->object().SetPosition(number->object().parent()->position() + glm::vec3(0, 2, -2));
  eye->object().SetRotation(FromEuler({45, 0, 0}));
  eye->RequestTake({ui::theme::kPaperDeep, [seen](const auto& picture) { seen->SetTexture(picture); }});
}

}  // namespace

std::vector<Exhibit> WidgetsInUse() {
  return {
      {"List", [] { ShowList(200); }},
      {"List without rows", [] { ShowList(0); }},
      {"PagedList", [] { ShowPagedList(14); }},
      {"PagedList long", [] { ShowPagedList(300); }},
      {"SortFilter", ShowSortFilter},
      {"PageScrollRect", ShowPageScrollRect},
      {"Accordion", ShowAccordion},
      {"Accordion that opens under the finger", ShowSlidingMenu},
      {"NumbersImage, NumbersMesh", ShowNumbers},
      Tweens(),
  };
}

}  // namespace devtools
