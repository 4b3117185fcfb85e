#pragma once

#include <chrono>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "framework/http/curl_transfer.h"
#include "framework/threads/thread.h"

namespace framework {

// Runs all transfers through libcurl's multi interface on one separate thread, so that Send never waits for
// the network.
class CurlPlugin : public Plugin {
 public:
  explicit CurlPlugin(BodyLimits limits = {});
  ~CurlPlugin() override;

  std::shared_ptr<Transfer> Send(Request request) override;

 private:
  using TransferRef = std::shared_ptr<CurlTransfer>;
  void Run();  // one round of the thread's loop
  void Begin(const std::vector<TransferRef>& started);
  void End(CURL* easy, CURLcode result);
  void EndAbandoned();

  const BodyLimits limits_;
  CURLM* multi_;
  // Used only by the transfer thread.
  std::unordered_map<CURL*, TransferRef> running_;
  std::chrono::steady_clock::time_point swept_;

  std::mutex mutex_;
  std::vector<TransferRef> started_;  // guarded by mutex_

  Thread thread_;
};

}  // namespace framework
