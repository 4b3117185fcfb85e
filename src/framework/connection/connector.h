#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "framework/http/web_request_bridge.h"

namespace Fwk::Network {

// One transfer slot, used for one request after another. The ConnectionManager owns those of its lanes; the
// asset bundles have some of their own.
class Connector {
 public:
  enum class Method { Get, Post, Put, Delete, Texture, AssetBundle = 6, File, CacheableGet, Max };
  enum class Error {
    None,     // the transfer completed, whatever its HTTP status
    Network,  // no complete reply; the response code says whether the server may have seen the request
    Timeout,
    Fatal,  // a callback threw
  };
  // Receives the connector with its request still in place, or none for a request that never started.
  using Callback = std::function<void(Connector*)>;

  struct Transfer {
    Method method = Method::Get;
    std::string url;
    Headers headers;
    std::optional<std::string> body;
    std::filesystem::path path;  // where a File goes
    float timeout = 1;           // seconds; 0 or less: never
  };

  // Ends in exactly one of the callbacks, but for one that throws: then onError follows.
  void ConnectWebRequest(Transfer transfer, Callback onFinish, Callback onError);
  // Polls the transfer; false when there is none. Once a frame.
  bool Update();
  // The folder for whose files the disk has no room. Such transfers begin anew, until they have it.
  static std::optional<std::filesystem::path> FullDisk();
  // Ends the transfer without a callback.
  void Cancel();

  bool connecting() const { return m_WebRequest != nullptr; }
  bool available() const { return !connecting(); }
  Method method() const { return m_Method; }
  Error error() const { return m_Error; }
  WebRequestBridge* webRequest() const { return m_WebRequest.get(); }

 private:
  void Send();
  void Finish(Error error);

  Method m_Method = Method::Get;
  Error m_Error = Error::None;
  std::unique_ptr<WebRequestBridge> m_WebRequest;
  double m_StartTime = 0;
  float m_TimeoutTime = 1;
  Callback m_OnFinish, m_OnError;
  bool waitsForRoom_ = false;
  bool finishing_ = false, cancelled_ = false;
};

}  // namespace Fwk::Network
