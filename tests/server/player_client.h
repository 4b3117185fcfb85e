#pragma once

#include <httplib.h>

#include <nlohmann/json.hpp>
#include <string>

// For requests that no HTTP client makes.
class BareConnection {
 public:
  explicit BareConnection(int port);
  ~BareConnection();
  BareConnection(const BareConnection&) = delete;
  BareConnection& operator=(const BareConnection&) = delete;

  void Write(const std::string& bytes);
  std::string Read();  // what comes next; empty at the end. Throws when nothing happens.

 private:
  int socket_;
};

// A player at the other end of the line, written for the server's tests alone. Every call takes its body and,
// spelled out by hand, the text that stands for the body in the signature.
class PlayerClient {
 public:
  explicit PlayerClient(int port) : http_("127.0.0.1", port), host_("127.0.0.1:" + std::to_string(port)) {
    http_.set_keep_alive(true);
    http_.set_tcp_nodelay(true);
    http_.set_read_timeout(60);
  }
  // The same player, after the server has started again.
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

  // From an unknown account to a player who is logged in.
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
