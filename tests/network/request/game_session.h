/*
 * Takes a client through login at a running server, so that a constructed session has a player id,
 * a uuid and a secret key. The constructor installs the curl transport, fetches the meta data and
 * sets the environment from it before it signs up. Sign-up registers an account and then creates a
 * player. After each request, frames run until the reply has changed the state that the next step
 * needs.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/http/client.h"
#include "framework/http/curl_plugin.h"
#include "network/request/api_request.h"
#include "network/request/network_config.h"
#include "server/game_server.h"
#include "tests/network/request/game_client.h"

// A client that is logged in at a game server of its own, over real connections.
struct GameSession : GameClient {
  explicit GameSession(const server::Settings& settings = {}) : server(settings) {
    Fwk::Network::Mhttp::Client::Use(std::make_unique<Fwk::Network::Mhttp::CurlPlugin>());
    App::Network::NetworkConfig::metaEndpointPrefix = server.address();
    bool ready = false;
    std::make_shared<App::Network::Meta>()->GetData([&](const App::Network::MetaData& meta) {
      App::Network::NetworkConfig::SetEnvironemnt(meta, 374);
      ready = true;
    });
    RunUntil([&] { return ready; });
    SignUp();
  }

  void SignUp();

  // Belongs to the derived struct, so it starts after the client is built and stops before the
  // client is torn down.
  server::GameServer server;
};

namespace session_records {

struct Registration {
  std::string hashedAccountId, accountProviderId;
};
// A new member must also be listed here, as code that reads the struct through Boost.Describe sees
// only the listed ones.
BOOST_DESCRIBE_STRUCT(Registration, (), (hashedAccountId, accountProviderId))

struct Account {
  std::string secretKey;
};
BOOST_DESCRIBE_STRUCT(Account, (), (secretKey))

struct NewPlayer {
  std::string name;
  std::optional<std::int32_t> skinId;
  std::string accountId, accountProviderId, secretKey, nonce, signature;
};
BOOST_DESCRIBE_STRUCT(NewPlayer, (),
                      (name, skinId, accountId, accountProviderId, secretKey, nonce, signature))

struct PlayerIds {
  std::string id, uuid;
};
BOOST_DESCRIBE_STRUCT(PlayerIds, (), (id, uuid))
struct MadePlayer {
  std::optional<PlayerIds> player;
};
BOOST_DESCRIBE_STRUCT(MadePlayer, (), (player))

class Accounts : public App::Network::ApiRequest {
 public:
  // Each method sets the path just before it posts, so the base starts with none.
  Accounts() : ApiRequest("") {}
  void Register(const Registration& registration, std::function<void(const Account&)> onSuccess) {
    m_Path = "/users/registerAccount";
    PostJson(registration, WithData(std::move(onSuccess)));
  }
  void Create(const NewPlayer& player, std::function<void(const MadePlayer&)> onSuccess) {
    m_Path = "/my/players";
    PostJson(player, WithData(std::move(onSuccess)));
  }
};

}  // namespace session_records

inline void GameSession::SignUp() {
  using namespace session_records;
  user.accountId = "aoi";
  user.accountProvider = "Anonymous";
  std::make_shared<Accounts>()->Register({user.hashedAccountId(), user.accountProvider},
                                         [this](const Account& a) { user.SetAccountSecretKey(a.secretKey); });
  RunUntil([this] { return !user.accountSecretKey().empty(); });

  NewPlayer player{"Aoi", {}, user.hashedAccountId(), user.accountProvider, "", "", ""};
  // The client keeps the same key that it sends, but only once the player exists: the wait below
  // ends when this key is set on the user.
  player.secretKey = user.GetSecureRandomBytesAsString(16);
  player.signature = user.AccountSignature(player.nonce);
  // Captures `player` by reference, which works because RunUntil keeps this function from
  // returning before the reply.
  std::make_shared<Accounts>()->Create(player, [&](const MadePlayer& made) {
    user.playerId = Fwk::Core::Required(made.player).id;
    user.uuid = made.player->uuid;
    user.SetSecretKey(player.secretKey);
    user.Save();
  });
  RunUntil([this] { return !user.secretKey().empty(); });
}
