#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "framework/http/client.h"
#include "framework/http/file_read.h"

namespace framework {

// One transfer slot, used for one request after another. The ConnectionManager owns the slots of its lanes;
// the asset bundles have slots of their own. Reads and fills the file cache. A request that stores a file
// waits while the disk is full.
class Connector {
 public:
  enum class Error {
    None,     // the transfer completed, even with an HTTP error status
    Network,  // no complete reply; the status says whether the server may have seen the request
    Timeout,
    Fatal,  // a callback threw
  };
  // Receives the connector, whose reply can still be read, or null if the request never started.
  using Callback = std::function<void(Connector*)>;

  struct Request : framework::Request {
    bool cached = false;  // served from and stored in the file cache; `file` is then ignored
    float timeout = 1;    // seconds; 0 or less: no timeout
  };

  // Starts a request. Exactly one of the callbacks runs at its end; only if that one throws, onError runs
  // after it.
  void Start(Request request, Callback onFinish, Callback onError);
  // Advances the transfer; to be called once a frame. Returns false if no request is running.
  bool Update();
  // Ends the transfer without a callback.
  void Cancel();
  bool connecting() const { return connecting_; }

  // The reply. Valid only while a callback runs.
  Error error() const { return error_; }
  bool isOnline() const { return transfer_ != nullptr; }  // false: served from the file cache
  const std::string& url() const { return request_.url; }
  int status() const { return status_; }  // HTTP status, or an error code of Transfer; 0: no reply
  bool isHttpError() const { return status_ < 200 || status_ > 300; }
  const std::string& errorText() const { return errorText_; }
  const std::string& body() const { return body_; }
  std::string Header(const char* name) const;
  // Removes a body that its reader can't parse from the file cache, so that the next request downloads it
  // again.
  void RejectCachedFile();

 private:
  void Send();
  bool IsAnswered();
  bool TakeReply();
  void TakeFile();
  void Finish(Error error);

  Request request_;
  Callback onFinish_, onError_;
  bool connecting_ = false, finishing_ = false, cancelled_ = false, waitsForRoom_ = false;
  double startTime_ = 0;

  std::shared_ptr<Transfer> transfer_;  // null for a cached file
  std::shared_ptr<FileRead> read_;      // reads a cached body; null otherwise
  int status_ = 0;
  Error error_ = Error::None;
  std::string errorText_, body_;
};

}  // namespace framework
