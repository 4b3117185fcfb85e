#pragma once

#include "masterdata/store/table.h"
#include "state/game/items/reward_work.h"
#include "state/game/items/shop_product.h"
#include "ui/theme/shapes.h"

namespace masterdata {
struct OpItemShopList;
}
namespace state {
class Game;
class GameWork;
}  // namespace state

namespace screens {

using Stock = state::ShopStock;
using Product = state::ShopProduct;
using Service = masterdata::RowRef<masterdata::OpItemShopList>;

// A product's second parameter, where it paints the blocks that the player passed.
inline constexpr char kBatchPaint[] = "paint_reserved";

// Something to buy, as the player reads it.
struct Offer {
  std::string amount{};   // empty where the shelf tells it
  std::string price{};    // empty: it has none, and can't be bought
  std::string deal{};     // what is special about it
  std::string picture{};  // name of its banner; empty: none, or that of the shelf
  std::string sale{};     // name of what stands beside that for a season; empty: nothing
  bool isSoldOut = false;
  std::string obstacle{};            // why it can't be bought now
  std::optional<Product> product{};  // for money
  Service service{};                 // else for walk stones
  std::string name() const;
  std::string description() const;
};

// Offers of one kind, with what they are for.
struct Shelf {
  std::string heading{};  // above the first of its group
  ui::theme::Icon icon;
  std::shared_ptr<const state::RewardWork> thing{};  // shown instead
  std::string banner{}, sale{};                      // names of its pictures, as for an offer
  std::string title, about;
  std::string pause{};  // why nothing of it can be bought now; empty: everything can
  std::string helpArticleId{};
  std::vector<Offer> offers{};
};

enum class Room { WalkStones, Functions, Items, Notes };

// What the player finds in a room of the shops. Shelves without an offer aren't there, nor a thing that was
// bought as often as it is sold.
std::vector<Shelf> FillShelves(const state::Game& game, Room room, const Stock& stock);

bool IsPaintingByItself(const state::GameWork& work);  // meanwhile nobody can buy more of that

}  // namespace screens
