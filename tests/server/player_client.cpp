#include "tests/server/player_client.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <stdexcept>
#include <system_error>

#include "framework/text/sha256.h"

using framework::Sha256;

namespace {

constexpr char kTime[] = "1700000000123", kNonce[] = "1700000000456";

[[noreturn]] void Fail(const char* what) { throw std::system_error(errno, std::generic_category(), what); }

}  // namespace

BareConnection::BareConnection(int port) : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
  sockaddr_in address{
      .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {}, .sin_zero = {}};
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const timeval patience{.tv_sec = 20, .tv_usec = 0};
  setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  if (connect(socket_, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) Fail("connect");
}

BareConnection::~BareConnection() { close(socket_); }

void BareConnection::Write(const std::string& bytes) {
  if (send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL) != ssize_t(bytes.size())) Fail("send");
}

std::string BareConnection::Read() {
  std::string bytes(4096, 0);
  const ssize_t size = recv(socket_, bytes.data(), bytes.size(), 0);
  if (size < 0) Fail("recv");
  return bytes.substr(0, size_t(size));
}

std::string PlayerClient::Signature(const std::string& target, const std::string& signedText) const {
  return Sha256(host_ + target + signedText + secret + kTime);
}

httplib::Headers PlayerClient::Headers(const std::string& target, const std::string& signedText) const {
  httplib::Headers headers{{"X-UUID", session},
                           {"X-Player-Id", player},
                           {"x-location", place},
                           {"x-location-time", kTime},
                           {"Accept-Language", language}};
  if (!secret.empty()) headers.emplace("x-signature", Signature(target, signedText));
  return headers;
}

PlayerClient::Reply PlayerClient::Send(const std::string& method, const std::string& path,
                                       const std::string& body, const std::string& signedText,
                                       const std::string& requestId) {
  const std::string target = "/api/v1" + path;
  httplib::Request request;
  request.method = method;
  request.path = target;
  request.headers = Headers(target, signedText);
  if (!requestId.empty()) request.headers.emplace("x-qmr-request-id", requestId);
  if (method != "GET") request.headers.emplace("Content-Type", "application/json");
  request.body = body;
  const httplib::Result result = http_.send(request);
  if (!result) return {};
  return {result->status, nlohmann::json::parse(result->body, nullptr, false)};
}

std::string PlayerClient::Proof(const std::string& accountName) const {
  return R"(")" + accountName + R"(":")" + account + R"(","accountProviderId":"Anonymous","nonce":")" +
         kNonce + R"(","signature":")" + Sha256("Anonymous" + account + accountSecret + kNonce) + R"(")";
}

void PlayerClient::Register(const std::string& name) {
  account = name;
  const Reply reply =
      Send("POST", "/users/registerAccount",
           R"({"hashedAccountId":")" + account +
               R"(","accountProviderId":"Anonymous","token":null,"secretKey":"AB","playerId":null})",
           "");
  if (reply.status != 200) throw std::runtime_error("not registered");
  accountSecret = reply.data().at("secretKey");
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
  const std::string signature = Sha256("Anonymous" + account + accountSecret + kNonce);
  const Reply reply = Send("POST", "/login", "{" + Proof("hashedAccountId") + R"(,"refreshUuid":true})",
                           "accountProviderId=Anonymous&hashedAccountId=" + account + "&nonce=" + kNonce +
                               "&refreshUuid=true&signature=" + signature);
  if (reply.status != 200) throw std::runtime_error("no login: " + reply.body.dump());
  session = reply.data().at("player").at("uuid");
}
