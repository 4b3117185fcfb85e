#pragma once

#include "app/help_desk/help_desk.h"
#include "engine/canvas/names.h"
#include "screens/shops/shelves.h"
#include "ui/widgets/running_number.h"

namespace screens {

// The view of a shop: the number of the player's walk stones, and below it the shelves of a room.
class ShopPage : public engine::Component {
 public:
  explicit ShopPage(const state::Game& game) : helpDesk_(game) {}

  // -- Parts of the template
  std::vector<engine::Ref<engine::Toggle>> m_Tabs;  // one tab per room, if there are several rooms
  engine::Wired<ui::RunningNumber> m_TextWalkStone{"m_TextWalkStone"};
  engine::Wired<engine::ScrollView> m_ScrollRect{"m_ScrollRect"};
  engine::Wired<engine::Object> m_Column{"m_Column"}, m_Empty{"m_Empty"};

  std::function<void(const Offer& offer)> onBuy, onLook;  // for a tap on an offer's button, or on the offer

  // Shows the shelves, from the top unless `staysThere`.
  void Show(const std::vector<Shelf>& shelves, bool staysThere);

 private:
  void AddLegalNotices();
  void AddShelf(const Shelf& shelf);
  void AddOffers(engine::Object& card, const Shelf& shelf);

  const app::HelpDesk helpDesk_;
};

// Adds a page that fills the room of a screen. The screen handles the tabs, which have these client texts.
ShopPage& AddShopPage(engine::Object& room, const state::Game& game,
                      const std::vector<const char*>& tabTextIds);

}  // namespace screens
