#include "tests/server/player_client.h"

#include <cstdio>
#include <stdexcept>

#include "framework/text/sha256.h"

using Fwk::Core::Sha256;

namespace {

constexpr char kTime[] = "1700000000123", kNonce[] = "1700000000456";

}  // namespace

std::string PlayerClient::Signature(const std::string& target, const std::string& signed_text) const {
  return Sha256(host_ + target + signed_text + secret + kTime);
}

httplib::Headers PlayerClient::Headers(const std::string& target, const std::string& signed_text) const {
  httplib::Headers headers{{"X-UUID", session},
                           {"X-Player-Id", player},
                           {"x-location", place},
                           {"x-location-time", kTime},
                           {"Accept-Language", language}};
  if (!secret.empty()) headers.emplace("x-signature", Signature(target, signed_text));
  return headers;
}

PlayerClient::Reply PlayerClient::Send(const std::string& method, const std::string& path,
                                       const std::string& body, const std::string& signed_text,
                                       const std::string& request_id) {
  const std::string target = "/api/v1" + path;
  httplib::Request request;
  request.method = method;
  request.path = target;
  request.headers = Headers(target, signed_text);
  if (!request_id.empty()) request.headers.emplace("x-qmr-request-id", request_id);
  if (method != "GET") request.headers.emplace("Content-Type", "application/json");
  request.body = body;
  const httplib::Result result = http_.send(request);
  if (!result) return {};
  return {result->status, nlohmann::json::parse(result->body, nullptr, false)};
}

std::string PlayerClient::Proof(const std::string& account_name) const {
  return R"(")" + account_name + R"(":")" + account + R"(","accountProviderId":"Anonymous","nonce":")" +
         kNonce + R"(","signature":")" + Sha256("Anonymous" + account + account_secret + kNonce) + R"(")";
}

void PlayerClient::Register(const std::string& name) {
  account = name;
  const Reply reply =
      Send("POST", "/users/registerAccount",
           R"({"hashedAccountId":")" + account +
               R"(","accountProviderId":"Anonymous","token":null,"secretKey":"AB","playerId":null})",
           "");
  if (reply.status != 200) throw std::runtime_error("not registered");
  account_secret = reply.data().at("secretKey");
}

void PlayerClient::CreatePlayer(const std::string& name) {
  const std::string own(32, 'C');
  const Reply reply = Send("POST", "/my/players",
                           R"({"name":")" + name + R"(","skinId":null,)" + Proof("accountId") +
                               R"(,"secretKey":")" + own + R"(","recoveryCode":null})",
                           "");
  if (reply.status != 200) throw std::runtime_error("no player: " + reply.body.dump());
  player = reply.data().at("player").at("id");
  session = reply.data().at("player").at("uuid");
  secret = own;
}

void PlayerClient::Login() {
  const std::string signature = Sha256("Anonymous" + account + account_secret + kNonce);
  const Reply reply = Send("POST", "/login", "{" + Proof("hashedAccountId") + R"(,"refreshUuid":true})",
                           "accountProviderId=Anonymous&hashedAccountId=" + account + "&nonce=" + kNonce +
                               "&refreshUuid=true&signature=" + signature);
  if (reply.status != 200) throw std::runtime_error("no login: " + reply.body.dump());
  session = reply.data().at("player").at("uuid");
}
