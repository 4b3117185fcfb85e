#include "app/flow/sequence_setting.h"
#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "engine/render/camera.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "field/entities/things/thing_forms.h"
#include "field/look/box_models.h"
#include "masterdata/tables/players.h"
#include "screens/treasure_box/box_screen.h"
#include "state/game/game.h"
#include "state/game/items/item_work.h"
#include "state/game/session/bag.h"
#include "state/game/session/item_box.h"
#include "ui/field_dialogs/item_box_window.h"
#include "ui/items/item_count_change_window.h"
#include "ui/items/item_detail.h"
#include "ui/items/item_icon.h"
#include "ui/items/item_window.h"
#include "ui/items/skin_scroll_list.h"
#include "ui/lists/paged_list.h"
#include "ui/roots/ui_root.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"
#include "ui/theme/screen_parts.h"

namespace devtools {

using namespace engine;
using namespace ui;

namespace {

void ShowSkins(const masterdata::Database& tables) {
  Ref<SkinScrollList> bodies, colours;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    bodies = AddSkinScrollList(page, SkinFace::Body);
    bodies->object().SetLocalPosition({0, 150, 0});
    colours = AddSkinScrollList(page, SkinFace::Colour);
    colours->object().SetLocalPosition({0, -150, 0});
  });
  SkinScrollList::Skins all, worn;
  for (const masterdata::Skin& skin : tables.skinDictionary()) {
    const auto work = std::make_shared<state::SkinWork>(skin, skin.id % 100 == 30);
    if (skin.bodyGroupId != 0) all.push_back(work);
    if (skin.colorGroupId == 1) worn.push_back(work);
  }
  bodies->onSkinEquipped = [](const auto& skin) { return skin.colorGroupId == 2; };
  colours->onSkinEquipped = [](const auto& skin) { return skin.skinId % 100 == 11; };
  bodies->Setup(all);
  colours->Setup(worn);
}

using state::QuestIconKind;
auto Reward(QuestIconKind kind, int id, int count, bool isNew = false) {
  const masterdata::Database& tables = *LocalizeManager::instance()->m_Tables;
  return kind == QuestIconKind::Item ? std::make_shared<state::RewardWork>(tables, id, count, isNew)
                                     : std::make_shared<state::RewardWork>(kind, id, count, isNew);
}

// Shows the icons of all things in rows.
void ShowIcons(const masterdata::Database& tables) {
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    int place = 0;
    const auto add = [&](const auto& reward) {
      RewardIcon& icon = AddRewardIcon(page, 96);
      RectOf(icon.object()).Place({.5f, 1}, {(place % 4 - 1.5f) * 112, -70 - place / 4 * 112}, glm::vec2(96));
      icon.Set(*reward);
      ++place;
    };
    for (const masterdata::ItemData& item : tables.itemDataDictionary())
      add(Reward(QuestIconKind::Item, item.id, 1));
    for (const auto kind : {QuestIconKind::Exp, QuestIconKind::Gold, QuestIconKind::Qmp,
                            QuestIconKind::TreasureBoxKey, QuestIconKind::WalkStone})
      add(Reward(kind, 0, 1));
  });
}

// Returns an item with slots for orbs, which no item of the game has yet.
auto WithSlots(int id, int count) {
  const auto item = Reward(QuestIconKind::Item, id, count);
  item->itemWork()->orbSlot = 3;
  return item;
}

// Shows a list from which one cell is being dragged. The item in the first cell can't be used, and the player
// can't carry more of the second.
void ShowDragAndDrop() {
  Ref<DragAndDropView> view;
  Ref<PagedList> list;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(ui::theme::kPaper);
    list = AddPagedList(page, {.size = {468, 390}, .cell = {156, 195}}, BuildItemIcon);
    view = page.Add<DragAndDropView>();
    view->m_Prefabs = {BuildDraggableItemIcon};
    view->m_RectTransformDraggingLayer = RectOf(Object::Create("Layer", &page)).Fill();
  });
  const std::vector<ItemIcon::Item> items{Reward(QuestIconKind::Item, 500004000, 12),
                                          Reward(QuestIconKind::Item, 500001000, 999),
                                          WithSlots(500005000, 1), Reward(QuestIconKind::Item, 500001002, 3)};
  list->Show<ItemIcon>(static_cast<int>(items.size()), [items](ItemIcon& icon, int index) {
    icon.Setup(items[index], ItemIcon::DisplayType::LimitCount, index > 0);
  });
  Engine::Current().Step(0);  // creates the cells of the list
  view->CreateDragIcon(list->object().GetAllInChildren<ItemIcon>()[3]->object(), 0);
  view->draggableObject()->object().SetLocalPosition({60, -120, 0});
}

void ShowDetail(const state::GameWork& work) {
  work.bag().SetCount(500001001, 3);
  ItemDetail::ShowNew(Reward(QuestIconKind::Item, 500001001, 1, true), nullptr);
}

void ShowUseOfAll(const state::GameWork& work) {
  work.bag().SetCount(500002000, 4);
  ItemWindow::ShowUseItemToLimit(
      *Reward(QuestIconKind::Item, 500002000, 4),
      TextTag::ReplaceValue(ClientText("ITEM_USE_PLACES"), std::string("4"), std::string("40")), nullptr);
}

void ShowChoiceOfCount(const state::GameWork& work) {
  work.bag().SetCount(500001000, 36);
  ItemCountChangeWindow::Show(500001000, [](int) {});
}

void ShowItemBox(const state::GameWork& work) {
  work.itemBox().SetMaxInventoryCount(100);
  for (const int id : {500001001, 500001003, 500002000, 500004002, 500004004, 500006007})
    work.bag().SetCount(id, id % 10 + 1);
  ui::ItemBoxWindow::Show();
}

// Shows the screen that opens a box of random paint. The screen for other boxes would call the server.
void ShowBox() {
  using screens::BoxScreen;
  Destroy(*UIRoot::FindRoot("Root Background")->Find("Map"));  // the screen has its own background
  Object& object = Instantiate("Screen", UIRoot::FindRoot("Root Background"),
                               app::SequenceSettingOf(screens::GachaBoxOpening::kName).build);
  auto& screen = *object.Get<BoxScreen>();
  std::any parameters = screens::GachaBoxOpening{
      .place = {{.name = Say("東京都|足立区|竹ノ塚", "Tokyo|Adachi|Takenotsuka"), .iconId = 16}}};
  screen.Bootstrap(parameters, true);
  if (screen.IsInitialized()) screen.Open();
}

// Shows all kinds of boxes on the map, closed and open.
void ShowChests() {
  constexpr int kLayer = 28;
  Destroy(*UIRoot::FindRoot("Root Background")->Find("Map"));
  Instantiate("Chests", UIRoot::FindRoot("Root Background"), [](Object& chests) {
    Object& eye = Object::Create("Eye", &chests);
    eye.SetLocalPosition({0, 78, -92});
    eye.SetLocalRotation(FromEuler({40, 0, 0}));
    Camera& camera = eye.Add<Camera>();
    camera.cullingMask = 1u << kLayer;
    camera.background = ui::theme::Rgb(0xC9D8BE);
    int place = 0;
    for (const auto& [id, model] : field::Boxes()) {
      Object& box = Object::Create("Box", &chests);
      box.SetLocalPosition({(place % 4 - 1.5f) * 13, 0, (2 - place / 4) * 19});
      field::AddModel(box, field::BuildModel(model));
      ++place;
    }
    chests.SetLayerRecursively(kLayer);
  });
}

void ShowResults() {
  Ref<screens::BoxResults> results;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    results = screens::AddBoxResults(page);
  });
  const int things[] = {500001000, 500001003, 500002000, 500004002, 500004004, 500006007};
  results->Begin(static_cast<int>(std::size(things)));
  for (const int id : things) results->Add(Reward(QuestIconKind::Item, id, 2, id == things[2]), false);
}

}  // namespace

std::vector<Exhibit> Items(state::Game& game) {
  return {{"SkinScrollList", [&game] { ShowSkins(game.tables); }},
          {screens::GachaBoxOpening::kName, ShowBox},
          {"BoxResults", ShowResults},
          {"Chests", ShowChests},
          {"RewardIcon", [&game] { ShowIcons(game.tables); }},
          {"ItemBox in use", [&game] { ShowItemBox(game.work); }},
          {"ItemWindow", [&game] { ShowUseOfAll(game.work); }},
          {"ItemCountChangeWindow", [&game] { ShowChoiceOfCount(game.work); }},
          {"ItemDetail new", [&game] { ShowDetail(game.work); }},
          {"ItemDetail with orb slots", [] { ItemDetail::Show(WithSlots(500005000, 1)); }},
          {"DragAndDropView", ShowDragAndDrop},
          {"ItemDetail stones", [] { ItemDetail::Show(Reward(QuestIconKind::WalkStone, 0, 1250)); }}};
}

}  // namespace devtools
