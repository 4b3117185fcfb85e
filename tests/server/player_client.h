#pragma once

#include <httplib.h>

#include <nlohmann/json.hpp>
#include <string>

// A connection for requests that no HTTP client would send.
class BareConnection {
 public:
  explicit BareConnection(int port);
  ~BareConnection();
  BareConnection(const BareConnection&) = delete;
  BareConnection& operator=(const BareConnection&) = delete;

  void Write(const std::string& bytes);
  std::string Read();  // returns the next bytes, or nothing at the end; throws after a timeout

 private:
  int socket_;
};

// A player's client, written only for the server's tests. Each call takes the request's body, and the text by
// which the body is represented in the signature.
class PlayerClient {
 public:
  explicit PlayerClient(int port) : http_("127.0.0.1", port), host_("127.0.0.1:" + std::to_string(port)) {
    http_.set_keep_alive(true);
    http_.set_tcp_nodelay(true);
    http_.set_read_timeout(60);
  }
  // Continues with the same player after a restart of the server.
  PlayerClient(int port, const PlayerClient& same) : PlayerClient(port) {
    account = same.account;
    accountSecret = same.accountSecret;
    player = same.player;
    secret = same.secret;
    session = same.session;
  }

  struct Reply {
    int status = 0;  // 0: no answer
    nlohmann::json body;

    const nlohmann::json& data() const { return body.at("data"); }
    int code() const { return body.at("meta").value("errorCode", 0); }
  };

  Reply Get(const std::string& path) { return Send("GET", path, "", ""); }
  Reply Send(const std::string& method, const std::string& path, const std::string& body,
             const std::string& signedText, const std::string& requestId = "");

  // Called in this order, these functions create an account and a player, and log in.
  void Register(const std::string& account);
  void CreatePlayer(const std::string& name);
  void Login();

  std::string Signature(const std::string& target, const std::string& signedText) const;

  httplib::Client& http() { return http_; }
  httplib::Headers Headers(const std::string& target, const std::string& signedText) const;

  std::string account, accountSecret, player, secret, session;
  std::string place = "35.6812,139.7671", language = "ja";

 private:
  std::string Proof(const std::string& accountName) const;

  httplib::Client http_;
  std::string host_;
};
