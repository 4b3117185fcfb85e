#pragma once

#include <fstream>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "framework/cache/file_cache.h"
#include "framework/cache/file_cache_settings.h"
#include "framework/http/client.h"
#include "framework/http/curl_plugin.h"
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

namespace Service = App::Network::Service;
namespace Entity = App::Network::Entity;

// The file cache with the game's partitions.
struct GameCache {
  GameCache() {
    using App::Network::NetworkConfig;
    Fwk::Core::FileCache::SetLocation({folder.path});
    Fwk::Core::FileCacheSettings::Apply([this]() -> const auto& {
      return endpoints = {NetworkConfig::GetMasterPbfEndpoint(), NetworkConfig::GetAssetBundleEndpoint(),
                          NetworkConfig::GetBlocksEndpoint(),    NetworkConfig::GetMapsJpEndpoint(),
                          NetworkConfig::GetResourceEndpoint(),  NetworkConfig::GetEapiEndpoint()};
    });
  }
  ~GameCache() { Fwk::Core::FileCache::Finalizer(); }

  engine::TempFolder folder;
  Fwk::Core::CacheEndpoints endpoints;
};

// Someone who plays in Tokyo, with a game server to themselves.
struct Player final : GameClient, App::AccountProvider::IHandler {
  Player() {
    place = {{{35.6812, 139.7671}}, 1700000000123};
    Service::gameHooks = {.reflectBadgeCount = [this](const auto& count) { badge = count; },
                          .showMessage = [this](const auto& message) { messages.push_back(message); },
                          .serverText = nullptr,
                          .eventHistory = nullptr};
    Fwk::Network::Mhttp::Client::Use(std::make_unique<Fwk::Network::Mhttp::CurlPlugin>());
    App::Network::NetworkConfig::metaEndpointPrefix = server.address();
    App::Network::NetworkConfig::SetEnvironment(
        Ask<App::Network::MetaData>([](auto then) { std::make_shared<App::Network::Meta>()->GetData(then); }),
        374);
  }
  ~Player() { Service::gameHooks = {}; }

  // Sends a request and waits for its data.
  template <class T, class Send>
  T Ask(Send send) {
    std::optional<T> answer;
    send([&](const T& data) { answer = data; });
    RunUntil([&] { return answer || !dialogs.empty(); }, 100);
    if (!answer) throw std::runtime_error("dialog " + dialogs[0].message + " " + dialogs[0].code);
    return *answer;
  }
  // Sends one that has nothing to say but that it is done.
  template <class Send>
  void Do(Send send) {
    Ask<bool>([&](auto then) { send([then] { then(true); }); });
  }

  // A new account and a new player.
  void SignUp() {
    App::AccountProvider::Factory::loginType = false;
    const auto provider = App::AccountProvider::Factory::Create(*this);
    ASSERT_TRUE(provider->Finished());
    Ask<Entity::User::Account>([](auto then) { std::make_shared<Service::Users>()->RegisterAccount(then); });
    Ask<Entity::Players::GameUserWithCreatedPlayer>(
        [this](auto then) { std::make_shared<Service::My::MyPlayers>()->Post(Newcomer(), then); });
  }
  Entity::Players::PlayerMaking Newcomer() {
    Entity::Players::PlayerMaking player{
        "Aoi", {}, user.hashedAccountId(), user.accountProvider, user.GetSecureRandomBytesAsString(16), "",
        "",    {}};
    player.signature = user.AccountSignature(player.nonce);
    if (user.secretKey().empty()) user.SetSecretKey(player.secretKey);
    return player;
  }
  // Walk stones from the welcome message.
  void TakeWelcomeGift() {
    Ask<Entity::MessageBoxes::ReceiveResult>(
        [](auto then) { std::make_shared<Service::My::MyMessageBoxes>()->ReceiveAllPost(then); });
  }
  // As many walking points as the player can hold, for walk stones.
  void ChargeQmp() {
    Ask<Entity::BillingItemShop::PurchaseResult>([](auto then) {
      std::make_shared<Service::My::MyBillingItemsShop>()->Post({3, 1}, then);
    });
  }
  Entity::Player Me() {
    return *Ask<Entity::Players::PlayerWithOtherParams>([](auto then) {
              std::make_shared<Service::My::MyPlayer>()->Get(then);
            }).player;
  }

  std::string AccountId() const override { return user.accountId; }
  void OnSuccess(const App::AccountProvider::IProvider& provider) override {
    user.accountId = provider.AccountId();
    user.accountProvider = provider.Name();
  }
  void OnError(const App::AccountProvider::IProvider&) override {}
  void OnCancel(const App::AccountProvider::IProvider&) override {}

  // How often the server was asked for a path.
  int Requests(const std::string& path) {
    std::ifstream log(folder.path / "server.log");
    int count = 0;
    for (std::string line; std::getline(log, line);) count += line.find(path) != std::string::npos;
    return count;
  }

  server::GameServer server{
      {.masterdata = MASTERDATA_FOLDER, .log = folder.path / "server.log", .gifts = true}};
  GameCache cache;
  std::optional<Entity::BadgeCountResult> badge;  // last told to the state of the game
  std::vector<std::string> messages;
};

// The blocks of the player's tile, in its order.
inline std::vector<std::string> BlocksOfTown() {
  std::vector<std::string> ids;
  const auto tile = town::Town().Tile(15, 29102, 12903);
  for (const auto& block : tile->blocks()) ids.push_back(block.block_id());
  return ids;
}
