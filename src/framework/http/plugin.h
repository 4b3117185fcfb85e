#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>

namespace Fwk::Network {

using Headers = std::map<std::string, std::string>;

namespace Mhttp {

// What carries transfers out, on threads of its own. Client owns the one in use and asks it once a frame what
// has finished; nothing is ever called back.
class Plugin {
 public:
  // The codes of a transfer that got no complete reply. After the first the server can't have seen the
  // request; after the second it may have acted on it.
  static constexpr int kNeverConnected = -1;
  static constexpr int kConnectionBroken = -2;
  static constexpr int kDiskFull = -3;  // there is no room for the file

  virtual ~Plugin() = default;

  // Starts a transfer under a new id; false when it is refused. The URL is sent exactly as given. With a
  // file, the body of a reply with status 200 is stored there, unpacked; the file appears once it is
  // complete, with its directories. Every other body stays in memory.
  virtual bool execute(const std::string& id, const std::string& url, const std::string& method,
                       const Headers& headers, std::optional<std::string> body,
                       const std::filesystem::path& file) = 0;
  // One transfer that has finished, each once.
  virtual std::optional<std::string> popFinished() = 0;

  // Of a finished transfer: the HTTP status or one of the codes above, and the reply. A body in memory stays
  // as it was received; its "Content-Encoding" says whether it is packed.
  virtual int code(const std::string& id) = 0;
  virtual std::string error(const std::string& id) = 0;
  virtual std::optional<std::string> body(const std::string& id) = 0;
  virtual std::string header(const std::string& id, const std::string& key) = 0;

  // Forgets a transfer, and ends it when it still runs.
  virtual void endResponse(const std::string& id) = 0;
};

}  // namespace Mhttp
}  // namespace Fwk::Network
