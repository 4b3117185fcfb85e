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

// The second parameter of products that paint the blocks which the player has passed.
inline constexpr char kBatchPaint[] = "paint_reserved";

// Something to buy, with the texts that the player reads.
struct Offer {
  std::string amount{};   // what the buyer gets; empty if the shelf's texts say it
  std::string price{};    // empty: the offer can't be bought
  std::string deal{};     // text of a small label on the offer; empty: none
  std::string picture{};  // name of its banner; empty: none, or that of the shelf
  std::string sale{};     // name of a seasonal picture beside the banner; empty: none
  bool isSoldOut = false;
  std::string obstacle{};            // why the offer can't be bought now
  std::optional<Product> product{};  // set if the offer costs money
  Service service{};                 // set if the offer costs walk stones
  std::string name() const;
  std::string description() const;
};

// Offers of one kind, below a common title and description.
struct Shelf {
  std::string heading{};  // title above the first shelf of a group
  ui::theme::Icon icon;
  std::shared_ptr<const state::RewardWork> thing{};  // shown instead of the icon
  std::string banner{}, sale{};                      // names of the shelf's banner and seasonal picture
  std::string title, about;
  std::string pause{};  // why nothing on the shelf can be bought now; empty: no reason
  std::string helpArticleId{};
  std::vector<Offer> offers{};
};

enum class Room { WalkStones, Functions, Items, Notes };

// Returns the shelves for one of the shops' tabs. Leaves out empty shelves, and items that the player has
// bought as often as possible.
std::vector<Shelf> FillShelves(const state::Game& game, Room room, const Stock& stock);

bool IsPaintingByItself(const state::GameWork& work);  // auto paint is running, and can't be bought

}  // namespace screens
