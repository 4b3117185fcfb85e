// Tests the player's belongings in a long game over a bad connection. Any reply may be lost, and the server
// restarts now and then.
#include <gmock/gmock.h>

#include <map>
#include <memory>
#include <random>

#include "server/game_server.h"
#include "server/signature.h"
#include "server/tables.h"
#include "server/town/town.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/server/player_client.h"

namespace server {
namespace {

using nlohmann::json;

int64_t Number(const json& value) {
  return value.is_string() ? std::stoll(value.get<std::string>())
         : value.is_null() ? 0
                           : value.get<int64_t>();
}

struct Belongings : testing::Test {
  // Adds up what was bought, and what the replies contain.
  struct Account {
    int64_t stones = 0, notes = 0, gold = 0, places = 0;  // `places`: size of the bag
    std::map<int, int64_t> items;
    std::map<rows::EfficacyKind, int64_t> seconds;  // remaining time of each effect
    bool operator==(const Account&) const = default;
  };

  Belongings() {
    Start();
    client->Register("AA");
    client->CreatePlayer("Aoi");
    own = Held();
  }

  void Start() {
    server.reset();
    server = std::make_unique<GameServer>(
        Settings{.data = folder / "state.db", .masterdata = MASTERDATA_FOLDER, .gifts = true});
    client = client ? std::make_unique<PlayerClient>(server->port(), *client)
                    : std::make_unique<PlayerClient>(server->port());
  }

  int Below(int count) { return std::uniform_int_distribution(0, count - 1)(chance); }

  // Sends a request until a reply arrives.
  PlayerClient::Reply Send(const char* method, const std::string& path, const json& body = json::object()) {
    const std::string id = "request " + std::to_string(++requests);
    for (;;) {
      if (Below(4) == 0) server->Misbehave({.kind = Fault::LoseAnswer, .path = path});
      auto reply = client->Send(method, path, body.dump(), CanonicalText(body.dump()), id);
      server->Behave();
      if (Below(20) == 0) Start();
      if (reply.status != 0) return reply;
    }
  }

  // Returns the belongings as the server lists them for a game that has just started.
  Account Held() {
    const json reply = client->Get("/my/walkStones").body, &data = reply["data"];
    Account held;
    held.stones = Number(data["walkStone"]["paidWalkStone"]) + Number(data["walkStone"]["freeWalkStone"]);
    held.notes = data["playerUpdates"]["noteRemain"]["count"];
    const json player = client->Get("/my/player").data()["player"];
    held.gold = player["gold"];
    held.places = player["maxInventoryCount"];
    for (const json& event : reply["ev"]) {
      const json bag = json::parse(event["payload"].get<std::string>());
      if (bag["count"] != 0) held.items[bag["itemId"]] = bag["count"];
    }
    for (const json& efficacy : data["fieldEfficacies"])  // each kind of effect runs only once
      held.seconds.emplace(tables.EfficacyKind(efficacy["fieldEfficacyDataId"]), efficacy["expire"]);
    return held;
  }

  void AddTime(int efficacy) {
    own.seconds[tables.EfficacyKind(efficacy)] += tables.Efficacy(efficacy)->efficacyDuration * 60;
  }

  void Paint() {
    const std::vector<std::string> blocks = town.BlocksTouched({35.6 + Below(100) * .001, 139.7}, 60);
    if (blocks.empty()) return;
    const json data = Send("PUT", "/my/states/visit", {{"blockIds", blocks}}).data();
    own.stones += data["walkStone"]["earned"].get<int64_t>();
    for (const json& block : data["blocks"]) {
      const json& box = block["criterionBoxReward"];
      if (box.is_null()) continue;
      own.stones += box["freeWalkStoneCount"].get<int64_t>();
      for (const json& item : box["items"]) own.items[item["id"]] += item["count"].get<int64_t>();
    }
  }

  // The store repeats a payment until the game has confirmed it.
  void BuyForMoney() {
    const auto& row = tables.stones[Below(int(tables.stones.size()))];
    if (row.param2 == "paint_reserved") return;
    const std::string receipt =
        json{{"productId", row.productId}, {"transactionId", std::to_string(requests)}}.dump();
    int status = 0;
    for (int repeats = Below(3); repeats >= 0; --repeats) {
      const json body{{"id", row.productId}, {"receipt", receipt}, {"age", 30}};
      status = Send("POST", "/my/walkStonesShop", body).status;
    }
    if (status != 200) return;  // refused, as the product is sold out
    const int64_t first = std::atoll(row.param2.c_str());
    if (row.param1 == "currency") own.stones += first + std::atoll(row.param3.c_str());
    if (row.param1 == "efficacy") AddTime(int(first));
    if (row.placement == "note") own.notes += first;
  }

  void BuyForStones() {
    constexpr int kCircle = 4;  // id of the shop's wider circle
    const auto& row = tables.items[Below(int(tables.items.size()))];
    const int count = 1 + Below(2);
    if (Send("POST", "/my/billingItemsShop", {{"id", row.id}, {"count", count}}).status != 200) return;
    own.stones -= int64_t(row.purchasePrice) * count;
    for (const auto& [item, some] : rows::ItemsOf(row)) own.items[item] += some * count;
    for (int i = 0; i < count; ++i) {
      if (row.productId == "circle_expansion") AddTime(kCircle);
      if (row.productId == "10_notes") own.notes += 10;
    }
  }

  void UseItem() {
    constexpr int kTools[] = {500001001, 500001002, 500001003};
    const int item = kTools[Below(3)];
    if (Below(2) == 0) {
      Send("POST", "/debug/addItem", {{"id", item}, {"count", 2}});
      own.items[item] += 2;
    }
    const int status = Send("POST", "/my/inventory/" + std::to_string(item) + "/use").status;
    std::vector<int> fresh = tables.EfficaciesOf(*tables.Item(item));
    std::erase_if(fresh, [&](int efficacy) { return own.seconds.contains(tables.EfficacyKind(efficacy)); });
    EXPECT_EQ(status, fresh.empty() ? 400 : own.items[item] > 0 ? 200 : 404);
    if (status != 200) return;
    --own.items[item];
    if (fresh.size() == 1 && item == 500001003)  // one of its two effects already runs, and stays as an item
      ++own.items[fresh[0] == 2 ? 500001002 : 500001001];
    for (const int efficacy : fresh) AddTime(efficacy);
  }

  void SellItems() {
    const int item = 500001001, count = 1 + Below(2);
    const int status = Send("POST", "/my/inventory/sell", {{{"id", item}, {"count", count}}}).status;
    EXPECT_EQ(status, own.items[item] >= count ? 200 : 404);
    if (status != 200) return;
    own.items[item] -= count;
    own.gold += tables.Item(item)->salePrice * count;
  }

  void EnlargeBag() {
    const int item = 500002000;
    const bool withItem = Below(2) == 0;
    const auto reply = Send("POST", "/my/inventory/expand", {{"id", 1}, {"isAlternate", withItem}});
    if (reply.status != 200) return;
    if (withItem) {
      EXPECT_EQ(reply.data()["alternateItem"]["remainingCount"], --own.items[item]);
    } else {
      own.stones -= reply.data()["walkStone"]["usedCount"].get<int64_t>();
    }
    EXPECT_GT(reply.data()["playerUpdates"]["maxInventoryCount"], own.places);
    own.places = reply.data()["playerUpdates"]["maxInventoryCount"];
  }

  void TakeLetters() {
    json ids = json::array();
    const json presents = client->Get("/my/presentBoxes").data()["values"];
    for (const json& present : presents) ids.push_back(present["id"]);
    const json taken = Send("POST", "/my/presentBoxes/receive2", {{"ids", ids}}).data();
    for (const json& result : taken["presentBoxes"]) {
      if (!result["isReceived"]) continue;
      const json& present = result["presentBox"];
      own.stones += Number(present["freeWalkStoneCount"]);
      if (!present["item"].is_null())
        own.items[present["item"]["id"]] += present["item"]["count"].get<int64_t>();
    }
    const json messages = Send("POST", "/my/messageBoxes/receiveAll").data()["receivedMessageBoxes"];
    for (const json& message : messages) {
      own.stones += Number(message["freeWalkStoneCount"]);
      own.notes += Number(message["noteCount"]);
    }
  }

  const engine::TempFolder folder;
  const Tables tables{MASTERDATA_FOLDER};
  town::Town town;
  std::mt19937 chance{1};
  int requests = 0;
  std::unique_ptr<GameServer> server;
  std::unique_ptr<PlayerClient> client;
  Account own;
};

TEST_F(Belongings, AreNeitherLostNorDoubled) {
  void (Belongings::* const kDeeds[])() = {
      &Belongings::Paint,       &Belongings::BuyForMoney, &Belongings::BuyForStones, &Belongings::UseItem,
      &Belongings::TakeLetters, &Belongings::SellItems,   &Belongings::EnlargeBag};
  for (int i = 0; i < 400; ++i) (this->*kDeeds[Below(int(std::size(kDeeds)))])();
  std::erase_if(own.items, [](const auto& item) { return item.second == 0; });
  const Account held = Held();
  EXPECT_EQ(held.stones, own.stones);
  EXPECT_EQ(held.notes, own.notes);
  EXPECT_EQ(held.gold, own.gold);
  EXPECT_EQ(held.places, own.places);
  EXPECT_EQ(held.items, own.items);
  EXPECT_EQ(held.seconds, own.seconds);
}

}  // namespace
}  // namespace server
