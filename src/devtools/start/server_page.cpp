/*
 * Fills a menu page with buttons that each send one request to the server and log a short summary
 * of the answer. The functions behind the buttons need nothing from the tools and leave the game's
 * state alone, which makes them handy for trying out the connection. Their inputs are fixed, apart
 * from the background steps, which start from the current position.
 */
#include <spdlog/spdlog.h>

#include "devtools/start/pages.h"
#include "engine/services/services.h"
#include "network/services/blocks.h"
#include "network/services/downloads.h"
#include "network/services/inventory.h"
#include "network/services/shops.h"
#include "network/services/spots.h"

// Single requests, whose answers the console shows.
namespace devtools {

namespace {

using namespace network::services;

void AskForStates() {
  // Being static, the list can be used in the answer's handler without a capture and still exists
  // when the answer arrives. The log sets the number of states received against the 17 blocks
  // asked for.
  static const std::vector<std::string> kBlocks = {
      "x22a5d1", "x28b601", "x334eb1", "x3e6ae1", "x44b5e1", "x445d51", "x26e0e1", "x295de1", "x3ef1b1",
      "x318b61", "x3a7331", "x3b1a61", "x46cf51", "x2b38f1", "x3218b1", "x333571", "x3a0d81"};
  std::make_shared<network::services::Block::States>()->Get(kBlocks, false, [](const auto& states) {
    spdlog::info("States of {} of {} blocks", states.size(), kBlocks.size());
  });
}

void ReportSpeed() {
  std::make_shared<network::services::MySpeeds>()->Post([](const auto& speed) {
    spdlog::info("{:.1f} m/s, {} walking points more", speed.averageSpeed, speed.addedQmp);
  });
}

void AskForWalkStones() {
  std::make_shared<network::services::MyWalkStones>()->Get([](const auto& result) {
    // The walk stones may be absent from the answer, so the log only says whether they came.
    spdlog::info("{} products, walk stones {}", result.products.size(),
                 result.walkStone ? "told" : "not told");
  });
}

void AskForMapPicture() {
  std::make_shared<RasterImage>()->Request(16, 58203, 25818, [](const auto& texture) {
    // A null texture means that no picture was received.
    texture != nullptr ? spdlog::info("A map picture of {} x {}", texture->width, texture->height)
                       : spdlog::warn("No map picture");
  });
}

void MarkItemSeen() {
  std::make_shared<network::services::MyInventory>()->DropNewPost(
      {500001000}, [] { spdlog::info("The item counts as seen"); });
}

// Two steps near the player, as if the game had been away: 10 m and 2 s apart.
void SendBackgroundVisits() {
  const engine::Fix fix = engine::Services::Current().location->GetData();
  const auto time = static_cast<std::uint64_t>(fix.time);
  // In degrees of latitude, of which one is about 111 km long: 9e-5 × 111 km ≈ 10 m. Only the
  // latitude is shifted, because the length of a degree of longitude depends on the place.
  constexpr double kTenMetres = 9e-5;
  std::make_shared<network::services::Block::BgVisit>()->PutBgVisit(
      {{fix.place.longitude, fix.place.latitude - kTenMetres, time - 2000, 30, false},
       {fix.place.longitude, fix.place.latitude, time, 30, true}},
      [](const auto& reply) {
        spdlog::info("{} blocks will be painted, processed until {}", reply.reservedBlockIds.size(),
                     reply.lastProcessedTimestamp);
      });
}

}  // namespace

void AddServerPage(const Tools& tools) {
  Page& page = tools.menu.page("Requests");
  page.AddText("The console shows the answers.");
  page.AddButton("States of some blocks", AskForStates);
  page.AddButton("Speed", ReportSpeed);
  page.AddButton("Walk stones", AskForWalkStones);
  page.AddButton("A picture of the map", AskForMapPicture);
  page.AddButton("An item has been seen", MarkItemSeen);
  page.AddButton("Steps in the background", SendBackgroundVisits);
}

}  // namespace devtools
