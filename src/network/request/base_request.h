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

// Asks a server for something: puts the URL together, and says what is sent and how the reply is read. From
// there on it is an Exchange, which lasts until it has succeeded.
// Made with std::make_shared; lives on by itself until its last callback, so callbacks may use `this`.
// This base sends unsigned requests: the meta file and downloads.
class BaseRequest : public std::enable_shared_from_this<BaseRequest> {
 public:
  // Takes the place of an HTTP status where there is none.
  struct Error {
    enum { Status = 1000, Debug, Client, Timeout, Network, Fatal, AssetBundle, SoundData, Max };
  };
  static constexpr float kFirstBackoff = 5;

  // base/path/resource/?query
  std::string url() const { return baseUri_ + path(); }

  // A message through the file cache.
  template <class Message>
  void DownloadPbf(std::function<void(const Message&)> onSuccess) {
    Clear();
    CacheableGetPbf<Message>(std::move(onSuccess), {.parallel = Parallels::P0});
  }

  // Seconds before the automatic retry after so many others; random, so that clients don't come in waves.
  static float CalcBackoff(int retryCount);

 protected:
  using HeaderFactory = framework::ConnectionManager::HeaderFactory;
  using Connector = framework::Connector;

  // `path` begins with a slash.
  explicit BaseRequest(std::string baseUri, std::string path = "");

  // Begins a new operation: forgets resource and query.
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

  // Downloads through the file cache. What its reader throws at is dropped from there, and fetched anew.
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

  std::string queryParameter_;  // with the page
  const framework::ConnectionManager::Session session_;
};

}  // namespace network
