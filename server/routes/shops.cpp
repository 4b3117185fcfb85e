#include <cmath>
#include <cstdlib>
#include <sstream>

#include "framework/text/sha256.h"
#include "server/bag.h"
#include "server/routes/routes.h"

namespace server {

namespace {

int64_t Bought(Call& call, const char* shop, int id) {
  return call.Find(shop, std::to_string(id)).value_or(json(0)).get<int64_t>();
}

json StoneProducts(Call& call) {
  json values = json::array();
  for (const auto& row : call.tables.stones) {
    values.push_back({{"id", row.id}, {"purchaseCount", Bought(call, "stone-product", row.id)}});
  }
  return values;
}

json Balance(Call& call, json results = json::object()) {
  return {{"walkStone", StoneRecord(call)},
          {"fieldEfficacies", EfficacyRecords(call)},
          {"playerUpdates", {{"noteRemain", {{"count", call.player().notes_left}}}}},
          {"additionalResults", std::move(results)},
          {"products", StoneProducts(call)},
          {"badge", BadgeRecord(call)}};
}

// The store reports a purchase until the game has confirmed it, so the same receipt may come again: it is
// answered, and credited once.
Reply BuyForMoney(Call& call) {
  const std::string product = call.body.at("id"),
                    receipt = Fwk::Core::Sha256(call.body.at("receipt").get<std::string>());
  if (call.Find("receipt", receipt)) return Balance(call);
  for (const auto& row : call.tables.stones) {
    if (row.productId != product) continue;
    Player& player = call.player();
    json results = json::object();
    if (row.param1 == "currency") {
      player.paid_stones += std::atoll(row.param2.c_str());
      player.free_stones += std::atoll(row.param3.c_str());
    } else if (row.param1 == "efficacy") {
      std::istringstream ids(row.param2);
      for (std::string id; std::getline(ids, id, ',');) StartEfficacy(call, std::atoi(id.c_str()));
    } else if (row.param2 == "paint_reserved") {
      results["paint_reserved.painted"] = "0";
    }
    if (row.placement == "note") player.notes_left += std::atoll(row.param2.c_str());
    call.Put("receipt", receipt, product);
    call.Put("stone-product", std::to_string(row.id), Bought(call, "stone-product", row.id) + 1);
    return Balance(call, results);
  }
  throw Refusal{400, 1011, "この商品は販売していません。"};
}

// The efficacy that widens the circle by the factor that the game's constants name.
int CircleExpansion(Call& call) {
  const int factor = call.tables.Constant("CIRCLE_EXPANSION_RANGE_RATE");
  for (const auto& row : call.tables.efficacies) {
    const bool circle = call.tables.EfficacyKind(row.id) == kWiderCircle;
    if (circle && std::lround(row.efficacyCoefficient) + 1 == factor) return row.id;
  }
  return 0;
}

Reply ListItems(Call& call) {
  json values = json::array();
  for (const auto& row : call.tables.items) {
    values.push_back({{"id", row.id},
                      {"purchaseCount", Bought(call, "item-product", row.id)},
                      {"playerItemCounts", json::array({0, 0, 0, 0, 0})}});
  }
  return json{{"values", values}};
}

Reply BuyForStones(Call& call) {
  const int id = call.body.at("id"), count = call.body.at("count");
  for (const auto& row : call.tables.items) {
    if (row.id != id || count < 1 || count > 1000) continue;
    const int64_t price = int64_t(row.purchasePrice) * count;
    if (!SpendStones(call, price)) throw Refusal{400, 1008, "ウォークストーンが足りません。"};
    Player& player = call.player();
    if (row.productId == "qmp_charge") {
      AddPoints(call, int64_t(call.tables.RankAt(player.experience).maxQmp) * count);
    } else if (row.productId == "10_notes") {
      player.notes_left += std::atoll(row.param1.c_str()) * count;
    } else if (row.productId == "circle_expansion") {
      StartEfficacy(call, CircleExpansion(call));
    }
    call.Put("item-product", std::to_string(id), Bought(call, "item-product", id) + count);
    return json{
        {"walkStone", StoneRecord(call, 0, price)},
        {"playerUpdates", {{"qmp", PointsRecord(call)}, {"noteRemain", {{"count", player.notes_left}}}}},
        {"fieldEfficacies", EfficacyRecords(call)},
        {"badge", BadgeRecord(call)}};
  }
  throw Refusal{400, 1011, "この商品は販売していません。"};
}

}  // namespace

const std::vector<Route> kShopRoutes = {
    // The first that the game asks once it follows the bag.
    {"GET", "/my/walkStones",
     [](Call& call) -> Reply {
       TellBag(call);
       return Balance(call);
     }},
    {"GET", "/my/walkStonesShop",
     [](Call& call) -> Reply {
       return json{{"values", StoneProducts(call)}};
     }},
    {"POST", "/my/walkStonesShop", BuyForMoney},
    {"GET", "/my/billingItemsShop", ListItems},
    {"POST", "/my/billingItemsShop", BuyForStones},
};

}  // namespace server
