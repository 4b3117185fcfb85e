#pragma once

#include "app/help_desk/help_desk.h"
#include "engine/canvas/names.h"
#include "screens/shops/shelves.h"
#include "ui/widgets/running_number.h"

namespace screens {

// What a shop looks like: how many walk stones the player has, and below that the shelves of a room.
class ShopPage : public engine::Component {
 public:
  explicit ShopPage(const state::Game& game) : helpDesk_(game) {}

  // -- Parts of the template
  std::vector<engine::Ref<engine::Toggle>> m_Tabs;  // one a room, where there are several
  engine::Wired<ui::RunningNumber> m_TextWalkStone{"m_TextWalkStone"};
  engine::Wired<engine::ScrollView> m_ScrollRect{"m_ScrollRect"};
  engine::Wired<engine::Object> m_Column{"m_Column"}, m_Empty{"m_Empty"};

  std::function<void(const Offer& offer)> onBuy, onLook;  // by its button; by what stands beside that

  // From the top, unless the player stays where they are.
  void Show(const std::vector<Shelf>& shelves, bool staysThere);

 private:
  void AddLegalNotices();
  void AddShelf(const Shelf& shelf);
  void AddOffers(engine::Object& card, const Shelf& shelf);

  const app::HelpDesk helpDesk_;
};

// Fills the room of a screen. The tabs are the screen's, which gets their words.
ShopPage& AddShopPage(engine::Object& room, const state::Game& game,
                      const std::vector<const char*>& tabTextIds);

}  // namespace screens
