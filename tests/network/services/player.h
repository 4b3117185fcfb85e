#pragma once

#include <fstream>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "framework/cache/file_cache.h"
#include "framework/http/client.h"
#include "framework/http/curl_plugin.h"
#include "network/request/file_cache_settings.h"
#include "network/request/network_config.h"
#include "network/services/accounts.h"
#include "network/services/game_hooks.h"
#include "network/services/inbox.h"
#include "network/services/players.h"
#include "network/services/shops.h"
#include "network/services/sign_in.h"
#include "server/game_server.h"
#include "server/town/town.h"
#include "tests/network/request/game_client.h"

namespace services = network::services;
namespace records = network::records;

// The file cache with the game's partitions.
struct GameCache {
  GameCache() {
    framework::FileCache::SetLocation({folder.path});
    network::FileCacheSettings::Apply();
  }
  ~GameCache() { framework::FileCache::Finalize(); }

  engine::TempFolder folder;
};

// A player in Tokyo with a separate game server.
struct Player final : GameClient, network::AccountProvider::IHandler {
  Player() {
    place = {{{35.6812, 139.7671}}, 1700000000123};
    services::gameHooks = {.reflectBadgeCount = [this](const auto& count) { badge = count; },
                           .showMessage = [this](const auto& message) { messages.push_back(message); },
                           .serverText = nullptr,
                           .onNoteSaved = nullptr,
                           .onNoteDeleted = nullptr,
                           .onThingBought = nullptr,
                           .placeOfBlock = nullptr};
    framework::Client::Use(std::make_unique<framework::CurlPlugin>());
    network::NetworkConfig::metaEndpointPrefix = server.address();
    network::NetworkConfig::SetEnvironment(
        Ask<network::MetaData>([](auto then) { std::make_shared<network::Meta>()->GetData(then); }), 374);
  }
  ~Player() { services::gameHooks = {}; }

  // Sends a request and waits for its data.
  template <class T, class Send>
  T Ask(Send send) {
    std::optional<T> answer;
    send([&](const T& data) { answer = data; });
    RunUntil([&] { return answer || !dialogs.empty(); });
    if (!answer) throw std::runtime_error("dialog " + dialogs[0].message + " " + dialogs[0].code);
    return *answer;
  }
  // Sends a request whose reply has no data, and waits until it is done.
  template <class Send>
  void Do(Send send) {
    Ask<bool>([&](auto then) { send([then] { then(true); }); });
  }

  // Creates a new account and a new player.
  void SignUp() {
    network::AccountProvider::Factory::loginType = false;
    const auto provider = network::AccountProvider::Factory::Create(*this);
    ASSERT_TRUE(provider->Finished());
    Ask<records::User::Account>(
        [this](auto then) { std::make_shared<services::Users>(user)->RegisterAccount(then); });
    Ask<records::Players::GameUserWithCreatedPlayer>(
        [this](auto then) { std::make_shared<services::MyPlayers>(user)->Post(Newcomer(), then); });
  }
  records::Players::PlayerMaking Newcomer() {
    records::Players::PlayerMaking player{
        "Aoi", {}, user.hashedAccountId(), user.accountProvider, user.GetSecureRandomBytesAsString(16), "",
        "",    {}};
    player.signature = user.AccountSignature(player.nonce);
    if (user.secretKey().empty()) user.SetSecretKey(player.secretKey);
    return player;
  }
  // Takes the walk stones that come with the welcome message.
  void TakeWelcomeGift() {
    Ask<records::MessageBoxes::ReceiveResult>(
        [](auto then) { std::make_shared<services::MyMessageBoxes>()->ReceiveAllPost(then); });
  }
  // Pays walk stones for as many walking points as the player can hold.
  void ChargeQmp() {
    Ask<records::BillingItemShop::PurchaseResult>(
        [](auto then) { std::make_shared<services::MyBillingItemsShop>()->Post({3, 1}, then); });
  }
  records::Player Me() {
    return *Ask<records::Players::PlayerWithOtherParams>([](auto then) {
              std::make_shared<services::MyPlayer>()->Get(then);
            }).player;
  }

  std::string AccountId() const override { return user.accountId; }
  void OnSuccess(const network::AccountProvider::IProvider& provider) override {
    user.accountId = provider.AccountId();
    user.accountProvider = provider.Name();
  }
  void OnError(const network::AccountProvider::IProvider&) override {}
  void OnCancel(const network::AccountProvider::IProvider&) override {}

  // Returns how often the server was asked for a path.
  int Requests(const std::string& path) {
    std::ifstream log(folder.path / "server.log");
    int count = 0;
    for (std::string line; std::getline(log, line);) count += line.find(path) != std::string::npos;
    return count;
  }

  server::GameServer server{
      {.masterdata = MASTERDATA_FOLDER, .log = folder.path / "server.log", .gifts = true}};
  GameCache cache;
  std::optional<records::BadgeCountResult> badge;  // latest badge counts that the game has received
  std::vector<std::string> messages;
};

// Returns the blocks of the player's tile, in the order of the tile.
inline std::vector<std::string> BlocksOfTown() {
  std::vector<std::string> ids;
  const auto tile = town::Town().Tile(15, 29102, 12903);
  for (const auto& block : tile->blocks()) ids.push_back(block.block_id());
  return ids;
}
