#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "framework/http/plugin.h"

namespace Fwk::Network::Mhttp {

// The game's side of the HTTP plugin: starts transfers, collects those that finished and gives their results
// back. Class-level, main thread only; ConnectionManager calls Update at the start of every frame.
class Client {
 public:
  // Plugin calls that one Update may make, so that a burst of replies spreads over several frames.
  static constexpr int PROCESSING_PER_LOOP = 10;

  class Response;
  struct Request {
    std::string url;
    std::optional<std::string> body;
    std::string method = "GET";
    Headers headers;
    std::function<void(Response&)> callback;  // run when the transfer is reported finished
    std::filesystem::path filepath;           // where the plugin stores the body; empty: in memory
  };

  class Response {
   public:
    virtual ~Response() = default;
    virtual int code() const = 0;
    virtual std::string error() const = 0;
    virtual std::optional<std::string> data() const = 0;
    virtual std::string header(const std::string& key) const = 0;
    virtual bool isNetworkError() const = 0;
    virtual void Abort() = 0;

    std::shared_ptr<const Request> request;
    bool isDone = false;
  };

  // Throws when the plugin refuses the request.
  static std::shared_ptr<Response> Send(std::shared_ptr<const Request> request);
  static void Update();

  // Puts another plugin in place of the one over libcurl and forgets all transfers.
  static void Use(std::unique_ptr<Plugin> plugin);
};

// The response of a file that was in the cache.
class CacheResponse : public Client::Response {
 public:
  // Without an error text the file could be read.
  static std::shared_ptr<CacheResponse> FromCacheFileRead(std::string error = "");

  int code() const override { return code_; }
  std::string error() const override { return error_; }
  std::optional<std::string> data() const override { return std::nullopt; }
  std::string header(const std::string&) const override { return ""; }
  bool isNetworkError() const override { return false; }
  void Abort() override {}

 private:
  int code_ = 200;
  std::string error_;
};

}  // namespace Fwk::Network::Mhttp
