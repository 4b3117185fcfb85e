#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "state/game/items/reward_work.h"
#include "ui/dialogs/dialog.h"

namespace ui {

// Shows the content of a product, how many of each part the player has and may have, and the button to buy
// it. A tap on a part shows its details.
class PurchaseWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "PurchaseWindow", .locksWhileMoving = true, .offers = true};

  struct Part {
    std::shared_ptr<const state::RewardWork> thing;
    std::int64_t held = 0;
    std::int64_t most = 0;  // how many the player may have; 0: no limit
    bool isTooMany() const { return most > 0 && held + thing->count() > most; }
  };
  struct Product {
    std::string name, description{};
    std::vector<Part> parts{};  // parts to list; empty if the description is enough
    std::string obstacle{};     // why the product can't be bought now; empty: it can
    std::string price{};        // empty: the product isn't for sale
    bool isForWalkStones = false;
    std::function<void()> onClickBuy{};
  };
  static void Show(Product product);

  // -- Parts of the template
  engine::Wired<engine::Text> m_NameText{"m_NameText"}, m_DescriptionText{"m_DescriptionText"},
      m_ObstacleText{"m_ObstacleText"}, m_PriceText{"m_PriceText"};
  engine::Wired<engine::Object> m_Content{"m_Content"};
  engine::Wired<engine::Button> m_BuyButton{"m_BuyButton"};
  void OnClickBuy() { Decide(onClickBuy_); }
  void OnClickClose() { Decide(nullptr); }

  PurchaseWindow() : Dialog(kKind) {}

 private:
  void AddPart(const Part& part);
  void OnBackKey() override { OnClickClose(); }

  std::function<void()> onClickBuy_;
};

}  // namespace ui
