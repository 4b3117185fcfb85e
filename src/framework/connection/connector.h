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
  bool connecting() const { return m_Connecting; }

  // The reply, while a callback runs.
  Error error() const { return m_Error; }
  bool isOnline() const { return m_Transfer != nullptr; }  // not from the file cache
  const std::string& url() const { return m_Request.url; }
  int status() const { return m_Status; }  // of HTTP, or a code of Transfer; 0: none came
  bool isHttpError() const { return m_Status < 200 || m_Status > 300; }
  const std::string& errorText() const { return m_ErrorText; }
  const std::string& body() const { return m_Body; }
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

  Request m_Request;
  Callback m_OnFinish, m_OnError;
  bool m_Connecting = false, m_Finishing = false, m_Cancelled = false, m_WaitsForRoom = false;
  double m_StartTime = 0;

  std::shared_ptr<Transfer> m_Transfer;  // none for what was in the cache
  std::shared_ptr<FileRead> m_Read;      // of a cached body
  int m_Status = 0;
  Error m_Error = Error::None;
  std::string m_ErrorText, m_Body;
};

}  // namespace framework
