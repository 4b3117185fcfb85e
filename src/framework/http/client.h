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
const char* NameOf(Method method);  // returns the name in HTTP, such as "GET"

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
  FormData form = {};  // sent instead of a body
  // The file for the body of a reply with status 200. It appears, with its directories, only when it is
  // complete. Every other body stays in memory.
  std::filesystem::path file = {};
};

// A running request, and later its result. The transfer is cancelled when nobody holds it any more.
class Transfer {
 public:
  // The codes of a transfer that got no complete reply. After kNeverConnected, the server can't have seen the
  // request; after kConnectionBroken, it may have acted on it.
  static constexpr int kNeverConnected = -1;
  static constexpr int kConnectionBroken = -2;
  static constexpr int kDiskFull = -3;  // no room for the file, or no permission to write it

  explicit Transfer(Request request) : request(std::move(request)) {}
  virtual ~Transfer() = default;

  // Whether the transfer has ended. The reply must not be read before.
  bool isDone() const { return done_.load(std::memory_order_acquire); }
  const std::string* Header(std::string_view name) const;  // the last header of that name; null if missing

  const Request request;
  int code = 0;  // the HTTP status, or one of the codes above
  std::string error, body;
  std::vector<std::pair<std::string, std::string>> headers;

 protected:
  void SetDone() { done_.store(true, std::memory_order_release); }

 private:
  std::atomic<bool> done_ = false;
};

// Returns until when a reply may be served from the cache: its date plus max-age, or a year from now if
// either is missing.
std::chrono::system_clock::time_point ExpiryOf(const Transfer& reply);

// Carries out transfers, on its own threads.
class Plugin {
 public:
  virtual ~Plugin() = default;
  // Returns null if the request is malformed and can't be sent.
  virtual std::shared_ptr<Transfer> Send(Request request) = 0;
};

// Sends requests through the plugin in use. Main thread only.
struct Client {
  static void Use(std::unique_ptr<Plugin> plugin);
  static std::shared_ptr<Transfer> Send(Request request);
};

}  // namespace framework
