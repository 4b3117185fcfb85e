#pragma once

#include <deque>

#include "framework/http/client.h"

namespace devtools {

// Wraps the plugin that carries out the requests, and keeps the last ones with their results.
class RequestKeeper final : public framework::Plugin {
 public:
  static constexpr std::size_t kMost = 500, kLongest = 20'000;  // kept requests; characters of each answer
  struct Entry {
    framework::Method method{};
    std::string url, sent;
    bool isOver = false;
    int code = 0;  // HTTP status; 0: still running, or cancelled
    std::string error, received;
    float seconds = 0;  // until the caller has processed the answer
  };

  explicit RequestKeeper(std::unique_ptr<Plugin> carrier) : carrier_(std::move(carrier)) {}
  // Starts to record all requests.
  static void Begin();

  std::shared_ptr<framework::Transfer> Send(framework::Request request) override;

  // Answers the next request that changes data at this path with an error, without sending it to the server.
  static void RefuseNext(const std::string& path, const std::string& errorCode) {
    refusals_[path] = errorCode;
  }
  static void RefuseNoMore(const std::string& path) { refusals_.erase(path); }
  static bool WillRefuse(const std::string& path) { return refusals_.contains(path); }

  static const std::deque<std::shared_ptr<const Entry>>& entries() { return entries_; }  // newest first

 private:
  std::unique_ptr<Plugin> carrier_;
  static inline std::map<std::string, std::string> refusals_;  // error codes by path
  static inline std::deque<std::shared_ptr<const Entry>> entries_;
};

}  // namespace devtools
