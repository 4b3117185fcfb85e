#include <algorithm>

#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "engine/scene/catalogue.h"
#include "ui/roots/ui_root.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/gradation_image.h"
#include "ui/widgets/templates.h"

namespace devtools {

using namespace engine;
using namespace ui;

namespace {

// `make` creates one child that has the widget's size. Widgets that can be pressed are also shown pressed and
// disabled.
struct Widget {
  const char* name;
  std::function<void(Object& parent)> make;
};

std::vector<Widget> Widgets() {
  using namespace ui::theme;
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
      {"SwitchRotation",
       [](Object& o) {
         Object& object = AddArea(o, "Switch", {120, 48}).object();
         auto& control = AddControl<SwitchRotation>(object);
         for (const Icon icon : {Icon::Walk, Icon::Compass})
           control.m_ShowObjects.emplace_back(AddIcon(object, icon).object());
       }},
      {"AddProgressBar", [](Object& o) { AddProgressBar(o, "Bar", 200).Set(.4f); }},
      {"AddSlider", [](Object& o) { AddSlider(o, "Slider").Set(.6f); }},
      {"AddScrollPoint", [](Object& o) { AddScrollPoint(o, "ScrollPoint", 200, 5).SetSilently(.75f); }},
      {"GradationImage",
       [](Object& o) {
         auto& image = Object::Create("Image", &o).Add<GradationImage>();
         image.rect().SetSizeDelta({200, 48});
         image.SetSprite(Rounded(kRadius));
         image.SetType(Image::Type::Sliced);
         image.SetGradations({{0, kPrimary}, {.5f, Rgb(0xF2C14E)}, {1, kAccent}});
       }},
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
      {"AddCard", [](Object& o) { AddCard(o, "Card", {220, 100}); }},
      {"AddEmptyState",
       [](Object& o) {
         AddEmptyState(o, Icon::Mail, Say("まだお知らせはありません。", "There is no news yet."));
       }},
  };
}

// ---- Layout

constexpr glm::vec2 kPage{540, 960};
constexpr float kEdge = 20, kSpace = 12, kCaption = 18, kLeastWidth = 120;

enum class Look { Normal, Pressed, Disabled };

void Put(Selectable& control, Look look) {
  PointerEvent press;
  if (look == Look::Pressed) control.OnPointerDown(press);
  if (look == Look::Disabled) control.SetInteractable(false);
}

// A widget with its states below each other, placed by its upper left corner.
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
  Text& caption =
      ui::theme::AddText(page, "Caption", widget.name, 13, ui::theme::kInkSoft, TextAnchor::LowerLeft);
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
                     page.Add<Image>().SetColour(ui::theme::kPaper);
                     for (const Block& block : blocks) block.Show(page);
                   }});
  }
  std::ranges::move(WidgetsInUse(), std::back_inserter(all));
  return all;
}

}  // namespace devtools
