#pragma once

#include <atomic>
#include <chrono>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace framework {

using Headers = std::map<std::string, std::string>;

enum class Method { Get, Post, Put, Delete };
const char* NameOf(Method method);  // "GET"

// A file as a part of a multipart form.
struct FormDataFile {
  std::string fieldName, data, fileName, mimeType;
};
using FormData = std::vector<FormDataFile>;

struct Request {
  Method method = Method::Get;
  std::string url;  // sent exactly as given
  Headers headers = {};
  std::optional<std::string> body = {};
  FormData form = {};  // in place of a body
  // Where the body of a reply with status 200 is stored. The file appears once it is complete, with its
  // directories. Every other body stays in memory.
  std::filesystem::path file = {};
};

// A request on its way, and what became of it. Ends early when nobody holds it any more.
class Transfer {
 public:
  // The codes of a transfer that got no complete reply. After the first the server can't have seen the
  // request; after the second it may have acted on it.
  static constexpr int kNeverConnected = -1;
  static constexpr int kConnectionBroken = -2;
  static constexpr int kDiskFull = -3;  // there is no room for the file, or no right to write it

  explicit Transfer(Request request) : request(std::move(request)) {}
  virtual ~Transfer() = default;

  // Only from then on may the reply be read.
  bool isDone() const { return done_.load(std::memory_order_acquire); }
  const std::string* Header(std::string_view name) const;  // the last of that name; none: there isn't any

  const Request request;
  int code = 0;  // the HTTP status, or one of those above
  std::string error, body;
  std::vector<std::pair<std::string, std::string>> headers;

 protected:
  void SetDone() { done_.store(true, std::memory_order_release); }

 private:
  std::atomic<bool> done_ = false;
};

// Until when a reply may be served from the cache: its date plus max-age, or else a year from now.
std::chrono::system_clock::time_point ExpiryOf(const Transfer& reply);

// What carries transfers out, on threads of its own.
class Plugin {
 public:
  virtual ~Plugin() = default;
  // None for a request that must not be sent.
  virtual std::shared_ptr<Transfer> Send(Request request) = 0;
};

// The plugin in use. Main thread only.
struct Client {
  static void Use(std::unique_ptr<Plugin> plugin);
  static std::shared_ptr<Transfer> Send(Request request);
};

}  // namespace framework
