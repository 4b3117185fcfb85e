#pragma once

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/files/files.h"
#include "framework/http/client.h"

// An HTTP plugin without a network. The test sees the requests and answers them. A plugin that was created
// with Install is used by Client until the next one.
class FakePlugin : public framework::Plugin {
 public:
  using Request = framework::Request;
  using Headers = framework::Headers;

  static FakePlugin& Install() {
    auto plugin = std::make_unique<FakePlugin>();
    FakePlugin& result = *plugin;
    framework::Client::Use(std::move(plugin));
    return result;
  }

  // Returns the URLs that were sent since the last call.
  std::vector<std::string> TakeSent() { return std::exchange(sent_, {}); }
  bool IsWaiting(const std::string& url) const {
    return std::ranges::any_of(transfers_, [&](const auto& transfer) {
      return transfer->request.url == url && !transfer->isDone();
    });
  }
  // Returns the oldest unanswered request for a URL.
  const Request& Waiting(const std::string& url) const { return Find(url).request; }
  void Answer(const std::string& url, int code = 200, const std::string& reply = "",
              const Headers& headers = {}) {
    Transfer& transfer = Find(url);
    transfer.code = code;
    if (code < 0) transfer.error = "no network";
    transfer.headers.assign(headers.begin(), headers.end());
    const std::filesystem::path& file = transfer.request.file;
    if (!file.empty() && code == 200) {
      engine::WriteFile(file, reply);
    } else {
      transfer.body = reply;
    }
    transfer.SetDone();
  }
  // Returns how many transfers are still in use.
  std::ptrdiff_t held() const {
    return std::ranges::count_if(transfers_, [](const auto& transfer) { return transfer.use_count() > 1; });
  }

  bool refusing = false;

  std::shared_ptr<framework::Transfer> Send(Request request) override {
    if (refusing) return nullptr;
    sent_.push_back(request.url);
    return transfers_.emplace_back(std::make_shared<Transfer>(std::move(request)));
  }

 private:
  struct Transfer : framework::Transfer {
    using framework::Transfer::SetDone;
    using framework::Transfer::Transfer;
  };
  Transfer& Find(const std::string& url) const {
    const auto found = std::ranges::find_if(transfers_, [&](const auto& transfer) {
      return transfer->request.url == url && !transfer->isDone();
    });
    if (found == transfers_.end()) throw std::logic_error("no request waits for an answer: " + url);
    return **found;
  }

  std::vector<std::shared_ptr<Transfer>> transfers_;
  std::vector<std::string> sent_;
};
