#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "framework/objects/call.h"
#include "framework/records/json.h"
#include "framework/records/protocol_buffers.h"
#include "network/request/exchange.h"

namespace engine {
struct Texture;
}

namespace network {

// Base class of requests to a server: builds the URL, and defines what is sent and how the reply is read. An
// Exchange then sends the request until it has succeeded.
// Requests are created with std::make_shared. A request stays alive until its last callback, so callbacks may
// use `this`.
// This base class sends unsigned requests, for the meta file and downloads.
class BaseRequest : public std::enable_shared_from_this<BaseRequest> {
 public:
  // Codes that take the place of an HTTP status when there is none.
  struct Error {
    enum { Status = 1000, Debug, Client, Timeout, Network, Fatal, AssetBundle, SoundData, Max };
  };
  static constexpr float kFirstBackoff = 5;

  // base/path/resource/?query
  std::string url() const { return baseUri_ + path(); }

  // Downloads a Protocol Buffers message through the file cache.
  template <class Message>
  void DownloadPbf(std::function<void(const Message&)> onSuccess) {
    Clear();
    CacheableGetPbf<Message>(std::move(onSuccess), {.parallel = Parallels::P0});
  }

  // Returns the seconds before the next automatic retry, after `retryCount` earlier ones. The time is partly
  // random, so that clients don't all retry at the same moment.
  static float CalcBackoff(int retryCount);

 protected:
  using HeaderFactory = framework::ConnectionManager::HeaderFactory;
  using Connector = framework::Connector;

  // `path` begins with a slash.
  explicit BaseRequest(std::string baseUri, std::string path = "");

  // Begins a new operation by clearing the resource and the query.
  void Clear();

  template <class T>
  void GetJson(std::function<void(const T&)> onSuccess) {
    Send({.method = Method::Get,
          .repeat = Repeat::Harmless,
          .read = [onSuccess = std::move(onSuccess)](Connector& connector) {
            const std::optional<T> reply = framework::Json<T>::Deserialize(connector.body());
            if (!reply) throw framework::JsonError("no record");
            framework::Call(onSuccess, *reply);
          }});
  }

  // Downloads through the file cache. If `read` throws, the file is removed from the cache and downloaded
  // again.
  void CacheableGet(std::function<void(const std::string& bytes)> read, SendOptions options = {});
  template <class Message>
  void CacheableGetPbf(std::function<void(const Message&)> onSuccess, SendOptions options = {}) {
    CacheableGet(
        [onSuccess = std::move(onSuccess)](const std::string& bytes) {
          framework::Call(onSuccess, framework::ProtocolBuffers<Message>::Deserialize(bytes));
        },
        std::move(options));
  }
  void CacheableGetTexture(std::function<void(std::shared_ptr<engine::Texture>)> onSuccess,
                           SendOptions options = {});

  void Send(Order order);

  HeaderFactory headers;
  std::string baseUri_, path_;
  std::string resource_;  // last part of the path: an id or a verb
  std::string query_;     // without "?"

 private:
  void SetPaging(int limit, int offset);
  std::string path() const;

  std::string queryParameter_;  // query_ plus the limit and offset of the page
  const framework::ConnectionManager::Session session_;
};

}  // namespace network
