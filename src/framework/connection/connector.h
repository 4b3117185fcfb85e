#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "framework/http/client.h"
#include "framework/http/file_read.h"

namespace framework {

// One transfer slot, used for one request after another. The ConnectionManager owns those of its lanes; the
// asset bundles have some of their own. Serves and fills the file cache. What has no room on the disk isn't
// loaded until it has.
class Connector {
 public:
  enum class Error {
    None,     // the transfer completed, whatever its HTTP status
    Network,  // no complete reply; the status says whether the server may have seen the request
    Timeout,
    Fatal,  // a callback threw
  };
  // Receives the connector with its reply still in place, or none for a request that never started.
  using Callback = std::function<void(Connector*)>;

  struct Request : framework::Request {
    bool cached = false;  // through the file cache, and never to a file of the caller's
    float timeout = 1;    // seconds; 0 or less: never
  };

  // Ends in exactly one of the callbacks, but for one that throws: then onError follows.
  void Start(Request request, Callback onFinish, Callback onError);
  // Moves the transfer on; false when there is none. Once a frame.
  bool Update();
  // Ends the transfer without a callback.
  void Cancel();
  bool connecting() const { return connecting_; }

  // The reply, while a callback runs.
  Error error() const { return error_; }
  bool isOnline() const { return transfer_ != nullptr; }  // not from the file cache
  const std::string& url() const { return request_.url; }
  int status() const { return status_; }  // of HTTP, or a code of Transfer; 0: none came
  bool isHttpError() const { return status_ < 200 || status_ > 300; }
  const std::string& errorText() const { return errorText_; }
  const std::string& body() const { return body_; }
  std::string Header(const char* name) const;
  // For a body that its reader can't make sense of: drops it from the file cache, so that the next request
  // loads it anew.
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

  std::shared_ptr<Transfer> transfer_;  // none for what was in the cache
  std::shared_ptr<FileRead> read_;      // of a cached body
  int status_ = 0;
  Error error_ = Error::None;
  std::string errorText_, body_;
};

}  // namespace framework
