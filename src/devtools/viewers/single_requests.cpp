#include "devtools/viewers/single_requests.h"

#include "engine/services/services.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/world/map.h"
#include "network/services/blocks.h"
#include "network/services/debug.h"
#include "network/services/downloads.h"
#include "network/services/inbox.h"
#include "network/services/inventory.h"
#include "network/services/shops.h"
#include "network/services/spots.h"
#include "state/game/game_work.h"
#include "state/game/session/bag.h"
#include "state/game/session/wallet.h"
#include "tiles/convert.h"

namespace devtools {

using namespace network::services;
using Filter = state::Bag::Filter;

namespace {

template <class Service>
std::shared_ptr<Service> Make() {
  return std::make_shared<Service>();
}

engine::Fix Here() { return engine::Services::Current().location->GetData(); }

void AskForStates(const field::Map& map) {
  constexpr std::size_t kMost = 5;
  std::vector<std::string> ids;
  map.city->ForEachBlock([&](const field::CityBlock& block) {
    if (ids.size() < kMost) ids.push_back(block.uniqId());
  });
  Make<Block::States>()->Get(ids, false, nullptr);
}

void AskForMapPicture() {
  constexpr int kZoom = 16;
  const glm::ivec3 tile = tiles::TileAt(Here().place, kZoom);
  Make<RasterImage>()->Request(kZoom, tile.x, tile.y, nullptr);
}

// Sends two positions near the player, 10 m and 2 s apart, as if they had been recorded in the background.
void SendBackgroundVisits() {
  const engine::Fix fix = Here();
  const auto time = static_cast<std::uint64_t>(fix.time);
  constexpr double kTenMetres = 9e-5;
  Make<Block::BgVisit>()->PutBgVisit(
      {{fix.place.longitude, fix.place.latitude - kTenMetres, time - 2000, 30, false},
       {fix.place.longitude, fix.place.latitude, time, 30, true}},
      nullptr);
}

void SellItem(state::GameWork& work) {
  Make<MyInventory>()->SellPost({{work.bag().Pick(Filter::Sellable).front().id, 1}},
                                [&work] { work.GetPlayer(nullptr); });
}

void EnlargeBag(state::GameWork& work, bool withItem) {
  constexpr std::int32_t kProduct = 1;
  Make<MyInventory>()->ExpandPost({kProduct, withItem}, [&work](const auto& result) {
    if (result.walkStone) work.wallet().ReflectWalkStone(result.walkStone->remainingWalkStone);
    work.GetPlayer(nullptr);
  });
}

void SendReport() {
  network::records::Inventory::BugReport report;
  report.message = "Sent by hand";
  network::Debug::Report("test", report);
}

}  // namespace

std::vector<SingleRequest> SingleRequests(const field::Map& map, state::GameWork& work) {
  constexpr int kPrice = 100;  // price of a larger bag
  return {
      {"States of some blocks", [&map] { AskForStates(map); }},
      {"Steps in the background", SendBackgroundVisits},
      {"Speed", [] { Make<MySpeeds>()->Post(nullptr); }},
      {"A picture of the map", AskForMapPicture},
      {"Walk stones", [] { Make<MyWalkStones>()->Get(nullptr); }},
      {"What walk stones buy", [] { Make<MyBillingItemsShop>()->Get(nullptr); }},
      {"Sell an item", [&work] { SellItem(work); },
       [&work] { return !work.bag().Pick(Filter::Sellable).empty(); }},
      {"A larger bag, for walk stones", [&work] { EnlargeBag(work, false); },
       [&work] { return work.wallet().walkStone() >= kPrice; }},
      {"A larger bag, for an item", [&work] { EnlargeBag(work, true); },
       [&work] { return !work.bag().Pick(Filter::InventoryExpand).empty(); }},
      {"An item has been seen", [&work] { work.bag().DropNew({work.bag().items().front().id}, nullptr); },
       [&work] { return !work.bag().items().empty(); }},
      {"All presents", [] { Make<MyPresentBoxes>()->Get(MyPresentBoxes::Sort::New, nullptr); }},
      {"The presents have been seen", [] { Make<MyPresentBoxes>()->DropNewPost(nullptr); }},
      {"All messages", [] { Make<MyMessageBoxes>()->Get(nullptr); }},
      {"A report", SendReport},
      {"What the server runs", [] { Make<Debug::DebugAppResource>()->Get(nullptr); }},
  };
}

}  // namespace devtools
