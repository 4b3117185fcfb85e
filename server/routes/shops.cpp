#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <sstream>

#include "server/bag.h"
#include "server/post.h"
#include "server/reserved.h"
#include "server/routes/routes.h"

namespace server {

namespace {

constexpr char kBatchOfPaints[] = "paint_reserved";
constexpr char kRefused[] = "refused";  // among the results of a payment: the store returns the money

int64_t Bought(Call& call, int id) {
  return call.Find(kinds::kItemProduct, std::to_string(id)).value_or(json(0)).get<int64_t>();
}

// How often the player has bought a product in the current period of its limit, such as a week.
struct StonePurchases {
  std::string id;  // consists of product and period
  int64_t count = 0;
};

StonePurchases PurchasesOf(Call& call, const rows::OpWalkStoneShopList& row, int64_t time) {
  const std::chrono::sys_days today(std::chrono::days(DayOf(time)));
  const std::chrono::year_month_day date(today);
  int64_t period = row.saleStart;  // a seasonal offer starts a new period each year
  while (period > time) period = YearsLater(period, -1);
  if (row.saleType == int(rows::SaleType::LimitCountInWeek))
    period = (today - (std::chrono::weekday(today) - std::chrono::Monday)).time_since_epoch().count();
  if (row.saleType == int(rows::SaleType::LimitCountInMonth))
    period = int(date.year()) * 12 + unsigned(date.month());
  const std::string id = std::to_string(row.id) + ' ' + std::to_string(period);
  return {id, call.Find(kinds::kStonePurchases, id).value_or(json(0)).get<int64_t>()};
}

json StoneProducts(Call& call) {
  json values = json::array();
  for (const auto& row : call.tables.stones) {
    const int64_t kept = row.param2 == kBatchOfPaints ? call.player().prepaid_paints : 0;
    values.push_back(
        {{"id", row.id}, {"purchaseCount", PurchasesOf(call, row, call.now).count}, {"keptCount", kept}});
  }
  return values;
}

json Balance(Call& call, json results = json::object(), int64_t earned = 0) {
  return {{"walkStone", StoneRecord(call, earned)},
          {"fieldEfficacies", EfficacyRecords(call)},
          {"playerUpdates", {{"noteRemain", {{"count", call.player().notes_left}}}}},
          {"additionalResults", std::move(results)},
          {"products", StoneProducts(call)},
          {"badge", BadgeRecord(call)}};
}

void RefuseBeyondLimit(const auto& product, int64_t purchases) {
  if (product.purchaseLimitNum != 0 && purchases > product.purchaseLimitNum)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_OUT_OF_SALE_TERM,
                  {"この商品は、もう購入できません。", "You can't buy this any more."}};
}

struct Payment {
  std::string id;
  std::string buyer;  // the player who has paid; missing in some receipts
  int64_t time = 0;   // the server may receive the receipt much later, after an approval
};

// Reads a receipt, and refuses it if it doesn't belong to this product.
Payment ReadReceipt(const std::string& product, const std::string& text, int64_t now) {
  const json receipt = json::parse(text, nullptr, false);
  const auto word = [&](const char* name) {
    const bool isText = receipt.is_object() && receipt.contains(name) && receipt[name].is_string();
    return isText ? receipt[name].get<std::string>() : std::string();
  };
  if (product.empty() || word("productId") != product || word("transactionId").empty())
    throw Refusal{400,
                  NetworkError::BAD_REQUEST,
                  {"このレシートは確かめられませんでした。", "This receipt could not be checked."}};
  constexpr int64_t kLongestApproval = 3 * kDay;  // after this time, the store returns the money
  const json time = receipt.value("purchaseTime", json());
  const int64_t seconds = time.is_number_integer() ? time.get<int64_t>() / 1000 : now;
  return {word("transactionId"), word("accountId"), std::clamp(seconds, now - kLongestApproval, now)};
}

json Deliver(Call& call, const rows::OpWalkStoneShopList& row, int64_t& earned) {
  Player& player = call.player();
  const int64_t second = std::atoll(row.param2.c_str()), third = std::atoll(row.param3.c_str());
  if (row.param1 == "currency") {
    player.paid_stones += second;
    player.free_stones += third;
    earned = second + third;
  } else if (row.param1 == "efficacy") {
    std::istringstream ids(row.param2);
    for (std::string id; std::getline(ids, id, ',');) StartEfficacy(call, std::atoi(id.c_str()));
  } else if (row.param2 == kBatchOfPaints) {
    return PaintReserved(call, third);
  } else if (row.placement == "note") {
    player.notes_left += second;
  }
  return json::object();
}

struct Delivery {
  json results;
  int64_t earned = 0;
};

Delivery CreditPayment(Call& call, const std::string& product, const Payment& payment) {
  call.asked = payment.time;
  for (const auto& row : call.tables.stones) {
    if (row.productId != product) continue;
    const auto [id, count] = PurchasesOf(call, row, payment.time);
    RefuseBeyondLimit(row, count + 1);
    Delivery delivery;
    delivery.results = Deliver(call, row, delivery.earned);
    call.Put(kinds::kPayment, payment.id, delivery.results);
    call.Put(kinds::kStonePurchases, id, count + 1);
    return delivery;
  }
  throw Refusal{400, NetworkError::BAD_REQUEST, {"この商品は販売していません。", "This is not on sale."}};
}

town::Text NameOfProduct(const Call& call, const std::string& product) {
  const auto row = std::ranges::find(call.tables.stones, product, &rows::OpWalkStoneShopList::productId);
  return row != call.tables.stones.end() ? call.tables.TextOf(row->nameTextId) : town::Text{product, product};
}

// Credits a payment to the player who has paid. When a payment is approved late, another player may be using
// the device.
void CreditAnother(Call buyer, const std::string& product, const Payment& payment) {
  const auto [results, stones] = CreditPayment(buyer, product, payment);
  const std::string count = std::to_string(stones);
  const town::Text name = NameOfProduct(buyer, product);
  SendMessage(
      buyer, {"お買い上げの品が届きました", "Your purchase has arrived"},
      stones > 0
          ? town::Text{"あゆみ石が" + count + "個増えました。", "You got " + count + " walk stones."}
          : town::Text{name.ja + "\n届いたときから有効です。", name.en + "\nIt took effect when it arrived."},
      {});
  buyer.SavePlayer();
}

// Refuses the payment of a player who isn't using the device any more, and sends that player a letter about
// it. As a refused call would take the letter back, the answer names the refusal among its results.
void RefuseAnother(Call buyer, const std::string& product, const Payment& payment) {
  const town::Text name = NameOfProduct(buyer, product);
  SendMessage(buyer, {"お買い上げは取り消されました", "Your purchase was cancelled"},
              {name.ja + "\nお渡しできなかったので、代金は返金されます。",
               name.en + "\nIt could not be handed over, so you get your money back."},
              {});
  buyer.Put(kinds::kPayment, payment.id, json{{kRefused, "1"}});
}

// Credits a payment once. The store reports it until the game has confirmed it, so it may arrive repeatedly,
// even from another player of the same device.
Reply BuyForMoney(Call& call) {
  const std::string product = call.body.at("id");
  const Payment payment = ReadReceipt(product, call.body.at("receipt"), call.now);
  const auto settled = [&]() -> std::optional<json> {
    auto row = call.store.Query("SELECT player, record FROM things WHERE kind = ? AND id = ?",
                                kinds::kPayment.name, payment.id);
    if (!row.Next()) return std::nullopt;
    const json results = json::parse(row.Text(1));
    return row.Text(0) == call.playerId || results.contains(kRefused) ? results : json::object();
  };
  if (const auto results = settled()) return Balance(call, *results);
  if (payment.buyer.empty() || payment.buyer == call.playerId) {
    const auto [results, earned] = CreditPayment(call, product, payment);
    return Balance(call, results, earned);
  }
  // If nobody plays the buyer any more, the player who uses the device now gets the goods.
  const bool isPlayed =
      call.store.Query("SELECT 1 FROM players WHERE id = ? AND account <> ''", payment.buyer).Next();
  const std::string& receiver = isPlayed ? payment.buyer : call.playerId;
  const Call buyer{call.store, call.town, call.tables, call.now, call.place, receiver};
  try {
    CreditAnother(buyer, product, payment);
  } catch (const Refusal&) {
    RefuseAnother(buyer, product, payment);
  }
  return Balance(call, *settled());
}

// Returns the efficacy that widens the circle by the factor in the game's constants.
int CircleExpansion(Call& call) {
  const int factor = call.tables.Constant("CIRCLE_EXPANSION_RANGE_RATE");
  for (const auto& row : call.tables.efficacies) {
    const bool circle = call.tables.EfficacyKind(row.id) == rows::EfficacyKind::CircleRangeUp;
    if (circle && std::lround(row.efficacyCoefficient) + 1 == factor) return row.id;
  }
  return 0;
}

Reply ListItems(Call& call) {
  json values = json::array();
  for (const auto& row : call.tables.items) {
    json held = json::array();
    for (const int item : {row.itemId1, row.itemId2, row.itemId3, row.itemId4, row.itemId5})
      held.push_back(CountInBag(call, item));
    values.push_back({{"id", row.id}, {"purchaseCount", Bought(call, row.id)}, {"playerItemCounts", held}});
  }
  return json{{"values", values}};
}

// Delivers all items or none, because the player would also have paid for those that don't fit.
void DeliverItems(Call& call, const std::vector<rows::ItemCount>& items, int64_t times) {
  for (const auto& [id, count] : items) {
    const auto* item = call.tables.Item(id);
    const int64_t more = count * times;
    if (item == nullptr || CountInBag(call, id) + more > item->limitCount || !IsOfUse(call, *item))
      throw Refusal{400,
                    NetworkError::BAD_REQUEST_NO_ITEM_SPACE,
                    {"これ以上は持てません。", "You can't carry any more of it."}};
    if (more > RoomFor(call, *item))
      throw Refusal{400,
                    NetworkError::BAD_REQUEST_NO_INVENTORY_SPACE,
                    {"アイテムボックスの空きが足りません。", "There isn't enough room in your item box."}};
    GiveItem(call, id, more);
  }
}

Reply BuyForStones(Call& call) {
  const int id = call.body.at("id"), count = call.body.at("count");
  for (const auto& row : call.tables.items) {
    if (row.id != id || count < 1 || count > 1000) continue;
    const int64_t purchases = Bought(call, id) + count;
    RefuseBeyondLimit(row, purchases);
    const int64_t price = int64_t(row.purchasePrice) * count;
    SpendStones(call, price);
    Player& player = call.player();
    if (row.productId == "qmp_charge") {
      AddPoints(call, int64_t(call.tables.RankAt(player.experience).maxQmp) * count);
    } else if (row.productId == "10_notes") {
      player.notes_left += std::atoll(row.param1.c_str()) * count;
    } else if (row.productId == "circle_expansion") {
      if (HasEfficacy(call, rows::EfficacyKind::CircleRangeUp, call.now))
        throw Refusal{400,
                      NetworkError::BAD_REQUEST_OUT_OF_SALE_TERM,
                      {"サークルはもう広がっています。", "Your circle is wide already."}};
      StartEfficacy(call, CircleExpansion(call), count);
    } else if (const auto items = rows::ItemsOf(row); !items.empty()) {
      DeliverItems(call, items, count);
    } else {
      break;  // all other products are bought where they are used
    }
    call.Put(kinds::kItemProduct, std::to_string(id), purchases);
    return json{
        {"walkStone", StoneRecord(call, 0, price)},
        {"playerUpdates", {{"qmp", PointsRecord(call)}, {"noteRemain", {{"count", player.notes_left}}}}},
        {"fieldEfficacies", EfficacyRecords(call)},
        {"badge", BadgeRecord(call)}};
  }
  throw Refusal{400,
                NetworkError::BAD_REQUEST_OUT_OF_SALE_TERM,
                {"この商品は販売していません。", "This is not on sale."}};
}

}  // namespace

const std::vector<Route> kShopRoutes = {
    // Adds the whole bag to the reply, because this is the game's first request after it has begun to track
    // the bag.
    {"GET", "/my/walkStones",
     [](Call& call) -> Reply {
       TellBag(call);
       return Balance(call);
     }},
    // The map requests this to mark new offers. By then, the player has read the news of the day.
    {"GET", "/my/walkStonesShop",
     [](Call& call) -> Reply {
       EndWelcomeBack(call);
       return json{{"values", StoneProducts(call)}};
     }},
    {"POST", "/my/walkStonesShop", BuyForMoney},
    {"GET", "/my/billingItemsShop", ListItems},
    {"POST", "/my/billingItemsShop", BuyForStones},
};

}  // namespace server
