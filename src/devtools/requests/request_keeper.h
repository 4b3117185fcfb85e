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
    s_Refusals[path] = errorCode;
  }
  static void RefuseNoMore(const std::string& path) { s_Refusals.erase(path); }
  static bool WillRefuse(const std::string& path) { return s_Refusals.contains(path); }

  static const std::deque<std::shared_ptr<const Entry>>& entries() { return s_Entries; }  // the newest first

 private:
  std::unique_ptr<Plugin> carrier_;
  static inline std::map<std::string, std::string> s_Refusals;  // error codes by path
  static inline std::deque<std::shared_ptr<const Entry>> s_Entries;
};

}  // namespace devtools
