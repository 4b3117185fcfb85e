#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <vector>

#include "framework/http/curl_transfer.h"
#include "framework/http/plugin.h"

namespace Fwk::Network::Mhttp {

// Carries all transfers over libcurl's multi interface, on one thread of its own. Its calls never wait for
// the network.
class CurlPlugin : public Plugin {
 public:
  explicit CurlPlugin(BodyLimits limits = {});
  ~CurlPlugin() override;

  bool execute(const std::string& id, const std::string& url, const std::string& method,
               const Headers& headers, std::optional<std::string> body,
               const std::filesystem::path& file) override;
  std::optional<std::string> popFinished() override;
  int code(const std::string& id) override;
  std::string error(const std::string& id) override;
  std::optional<std::string> body(const std::string& id) override;
  std::string header(const std::string& id, const std::string& key) override;
  void endResponse(const std::string& id) override;

 private:
  using Transfer = std::shared_ptr<CurlTransfer>;
  struct Entry {
    Transfer transfer;
    bool finished = false;
  };
  void Run();
  void Order(std::vector<Transfer>& list, const Transfer& transfer);
  void TakeOrders();
  void Finish(CURL* easy, CURLcode result);
  Transfer Finished(const std::string& id);

  const BodyLimits limits_;
  CURLM* multi_;
  std::unordered_map<CURL*, Transfer> running_;  // the transfer thread's

  std::mutex mutex_;  // guards what follows
  std::unordered_map<std::string, Entry> transfers_;
  std::vector<Transfer> started_, dropped_;
  std::deque<std::string> finished_;
  bool stopping_ = false;

  std::thread thread_;
};

}  // namespace Fwk::Network::Mhttp
