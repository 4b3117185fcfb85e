#pragma once

#include <memory>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <vector>

#include "framework/http/curl_transfer.h"

namespace framework {

// Carries all transfers over libcurl's multi interface, on one thread of its own. Sending never waits for the
// network.
class CurlPlugin : public Plugin {
 public:
  explicit CurlPlugin(BodyLimits limits = {});
  ~CurlPlugin() override;

  std::shared_ptr<Transfer> Send(Request request) override;

 private:
  using TransferRef = std::shared_ptr<CurlTransfer>;
  void Run();
  void Begin(const std::vector<TransferRef>& started);
  void End(CURL* easy, CURLcode result);
  void EndAbandoned();

  const BodyLimits limits_;
  CURLM* multi_;
  std::unordered_map<CURL*, TransferRef> running_;  // the transfer thread's

  std::mutex mutex_;  // guards what follows
  std::vector<TransferRef> started_;
  bool stopping_ = false;

  std::thread thread_;
};

}  // namespace framework
