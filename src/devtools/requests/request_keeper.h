#pragma once

#include <deque>

#include "framework/http/client.h"

namespace devtools {

// Stands before the plugin that carries the requests out, and keeps the last ones with what became of them.
class RequestKeeper final : public framework::Plugin {
 public:
  static constexpr std::size_t kMost = 500, kLongest = 20'000;  // requests, and letters of an answer
  struct Entry {
    framework::Method method{};
    std::string url, sent;
    bool isOver = false;
    int code = 0;  // 0: on its way, or given up
    std::string error, received;
    float seconds = 0;  // until whoever asked was done with it
  };

  explicit RequestKeeper(std::unique_ptr<Plugin> carrier) : carrier_(std::move(carrier)) {}
  // From then on it takes part in all that is sent.
  static void Begin();

  std::shared_ptr<framework::Transfer> Send(framework::Request request) override;

  // The server seems to refuse the next change at this path, of which it never hears.
  static void RefuseNext(const std::string& path, const std::string& errorCode) {
    refusals_[path] = errorCode;
  }
  static void RefuseNoMore(const std::string& path) { refusals_.erase(path); }
  static bool WillRefuse(const std::string& path) { return refusals_.contains(path); }

  static const std::deque<std::shared_ptr<const Entry>>& entries() { return entries_; }  // the newest first

 private:
  std::unique_ptr<Plugin> carrier_;
  static inline std::map<std::string, std::string> refusals_;  // error codes by path
  static inline std::deque<std::shared_ptr<const Entry>> entries_;
};

}  // namespace devtools
