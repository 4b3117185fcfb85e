#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "framework/http/client.h"
#include "framework/http/download_handler.h"
#include "framework/http/file_read.h"

namespace Fwk::Network {

// One transfer, owned by the Connector that carries it. Serves cacheable downloads from the file cache and
// records new ones there; whichever way, the body reaches the download handler.
class WebRequestBridge {
 public:
  explicit WebRequestBridge(const std::string& url);

  const std::string& url() const { return request_->url; }
  const std::string& method() const { return request_->method; }
  void SetMethod(std::string method) { request_->method = std::move(method); }
  void SetRequestHeader(const std::string& key, std::string value) {
    request_->headers[key] = std::move(value);
  }
  void SetUploadData(std::string body) { request_->body = std::move(body); }

  // Throws when the plugin refuses the request. May be done again once it has ended.
  void SendWebRequest();
  // Moves the transfer on; ask once a frame.
  bool isDone();
  bool finished() const { return progress_ == RequestProgress::End; }
  void Abort();

  bool isNetworkError() const;
  bool isHttpError() const;
  std::string error() const;
  int responseCode() const;
  const std::filesystem::path& filepath() const { return filepath_; }  // none: in memory
  std::string GetResponseHeader(const std::string& key) const;
  int reqId() const { return id_; }

  // For a body that its reader can't make sense of: drops it from the file cache, so that the next request
  // loads it anew.
  void RejectCachedFile();

  std::unique_ptr<DownloadHandler> downloadHandler;

 private:
  enum class RequestProgress {
    Mhttp,     // waiting for the plugin
    FileRead,  // reading the cached file back
    End
  };

  bool ProcessRequest();
  void ProcessResponse(bool useCache);
  void ProcessFile();
  void Deliver(std::string body);

  static inline int seed_ = 0;

  std::shared_ptr<Mhttp::Client::Request> request_;
  std::shared_ptr<Mhttp::Client::Response> response_;
  RequestProgress progress_ = RequestProgress::Mhttp;
  std::filesystem::path filepath_;
  int forceStatusCode_ = 0;
  int id_ = ++seed_;
  std::shared_ptr<FileRead> processor_;
};

}  // namespace Fwk::Network
