#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "state/game/items/reward_work.h"
#include "ui/dialogs/dialog.h"

namespace ui {

// What a product of the shops contains, how many of that the player has and may have, and the button to buy
// it. A tap on a part tells more of it.
class PurchaseWindow : public Dialog {
 public:
  static constexpr DialogKind kKind{.name = "PurchaseWindow", .locksWhileMoving = true, .offers = true};

  struct Part {
    std::shared_ptr<const state::RewardWork> thing;
    std::int64_t held = 0;
    std::int64_t most = 0;  // that the player may have; 0: any number
    bool isTooMany() const { return most > 0 && held + thing->count() > most; }
  };
  struct Product {
    std::string name, description{};
    std::vector<Part> parts{};  // none where the description says it all
    std::string obstacle{};     // why it can't be bought now
    std::string price{};        // empty: it has none, and can't be bought either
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
