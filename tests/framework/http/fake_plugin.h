#pragma once

#include <deque>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/files/files.h"
#include "framework/http/client.h"
#include "framework/http/plugin.h"

// An HTTP plugin without a network: the test sees what was sent and answers it. Made with Install, it serves
// Mhttp::Client until the next one.
class FakePlugin : public Fwk::Network::Mhttp::Plugin {
 public:
  static FakePlugin& Install() {
    auto plugin = std::make_unique<FakePlugin>();
    FakePlugin& result = *plugin;
    Fwk::Network::Mhttp::Client::Use(std::move(plugin));
    return result;
  }

  struct Transfer {
    std::string url, method;
    Fwk::Network::Headers headers;
    std::optional<std::string> body;
    std::filesystem::path file;

    bool finished = false;
    int code = 0;
    std::string reply;
    Fwk::Network::Headers replyHeaders;
  };

  // The URLs sent since the last call.
  std::vector<std::string> TakeSent() { return std::exchange(sent_, {}); }
  // The oldest unanswered transfer of a URL.
  Transfer& Waiting(const std::string& url) { return transfers_.at(FindWaiting(url)); }
  void Answer(const std::string& url, int code = 200, const std::string& reply = "",
              const Fwk::Network::Headers& headers = {}) {
    const std::string id = FindWaiting(url);
    Transfer& transfer = transfers_.at(id);
    transfer.finished = true;
    transfer.code = code;
    transfer.reply = reply;
    transfer.replyHeaders = headers;
    if (!transfer.file.empty() && code == 200) {
      engine::WriteFile(transfer.file, reply);
      transfer.reply.clear();
    }
    finished_.push_back(id);
  }
  std::size_t held() const { return transfers_.size(); }

  bool refusing = false;
  int collectingCalls = 0;

  bool execute(const std::string& id, const std::string& url, const std::string& method,
               const Fwk::Network::Headers& headers, std::optional<std::string> body,
               const std::filesystem::path& file) override {
    if (refusing) return false;
    transfers_.emplace(id, Transfer{url, method, headers, std::move(body), file, false, 0, "", {}});
    order_.push_back(id);
    sent_.push_back(url);
    return true;
  }
  std::optional<std::string> popFinished() override {
    ++collectingCalls;
    if (finished_.empty()) return std::nullopt;
    const std::string id = finished_.front();
    finished_.pop_front();
    return id;
  }
  int code(const std::string& id) override { return Get(id).code; }
  std::string error(const std::string& id) override { return Get(id).code < 0 ? "no network" : ""; }
  std::optional<std::string> body(const std::string& id) override { return Get(id).reply; }
  std::string header(const std::string& id, const std::string& key) override {
    const auto& headers = Get(id).replyHeaders;
    const auto found = headers.find(key);
    return found != headers.end() ? found->second : "";
  }
  void endResponse(const std::string& id) override {
    ++collectingCalls;
    if (transfers_.erase(id) != 1) throw std::logic_error("released twice");
  }

 private:
  const Transfer& Get(const std::string& id) const {
    static const Transfer none{};
    const auto found = transfers_.find(id);
    return found != transfers_.end() ? found->second : none;
  }
  std::string FindWaiting(const std::string& url) const {
    for (const std::string& id : order_) {
      const auto found = transfers_.find(id);
      if (found != transfers_.end() && found->second.url == url && !found->second.finished) return id;
    }
    throw std::logic_error("no request waits for an answer: " + url);
  }

  std::map<std::string, Transfer> transfers_;
  std::vector<std::string> order_, sent_;
  std::deque<std::string> finished_;
};
