#include "engine/canvas/toggle.h"
#include "masterdata/tables/shops.h"
#include "screens/kit/screen_template.h"
#include "screens/shops/shop_screen.h"
#include "state/game/game.h"

namespace screens {

void AddShopScreens(state::Game& game, const field::Map& map) {
  using Offers = state::ShopOffers::ReflectType;
  static const Shop kShops[] = {{WalkStoneShop::kName,
                                 "HOME_MENU_SHOP",
                                 app::HelpDesk::Placement::Shop,
                                 Offers::WalkStoneShop,
                                 {Room::WalkStones}},
                                {ConvenientFunction::kName,
                                 "HOME_MENU_CONVENIENT",
                                 app::HelpDesk::Placement::ConvenientFunction,
                                 Offers::ConvenientFunction,
                                 {Room::Functions, Room::Items, Room::Notes},
                                 {"SHOP_TAB_PAINTS", "SHOP_TAB_ITEMS", "SHOP_TAB_NOTES"}}};
  for (const Shop& shop : kShops) {
    AddScreen<ShopScreen>(game, map, {.name = shop.name, .showsField = true},
                          {.titleId = shop.titleId, .help = shop.help},
                          [&shop](ShopScreen& screen, engine::Object& room) {
                            screen.m_Shop = &shop;
                            screen.m_Page = AddShopPage(room, screen.game, shop.tabTextIds);
                            for (std::size_t tab = 0; tab < screen.m_Page->m_Tabs.size(); ++tab) {
                              screen.m_Page->m_Tabs[tab]->onValueChanged.AddFixed([&screen, tab](bool isOn) {
                                if (isOn) screen.OnClickTab(tab);
                              });
                            }
                          });
  }
}

}  // namespace screens
