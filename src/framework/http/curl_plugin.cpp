#include "framework/http/curl_plugin.h"

#include <algorithm>
#include <chrono>

namespace framework {
namespace {

constexpr long kMaxConnections = 64;  // further transfers wait for one to end
// How often abandoned transfers are ended, and how long the thread sleeps when there are no transfers.
constexpr std::chrono::milliseconds kSweep(50);
constexpr int kIdleMilliseconds = 1000;

bool HasLineBreak(const std::string& text) {
  return text.find_first_of(std::string("\r\n\0", 3)) != text.npos;
}

}  // namespace

CurlPlugin::CurlPlugin(BodyLimits limits)
    : limits_(limits), thread_([this] {
        Run();
        return Thread::Return::Continue;
      }) {
  curl_global_init(CURL_GLOBAL_DEFAULT);
  multi_ = curl_multi_init();
  curl_multi_setopt(multi_, CURLMOPT_MAX_TOTAL_CONNECTIONS, kMaxConnections);
  thread_.Start();
}

CurlPlugin::~CurlPlugin() {
  thread_.Stop();
  curl_multi_wakeup(multi_);
  thread_.Wait();
  for (const auto& [easy, transfer] : running_) {
    curl_multi_remove_handle(multi_, easy);
    transfer->Drop();
  }
  running_.clear();
  curl_multi_cleanup(multi_);
}

std::shared_ptr<Transfer> CurlPlugin::Send(Request request) {
  // A line break in the URL or a header would smuggle in further headers, or a whole request.
  const auto broken = [](const auto& header) {
    return HasLineBreak(header.first) || HasLineBreak(header.second);
  };
  if (request.url.empty() || HasLineBreak(request.url) || std::ranges::any_of(request.headers, broken)) {
    return nullptr;
  }
  auto transfer = std::make_shared<CurlTransfer>(std::move(request), limits_);
  std::lock_guard lock(mutex_);
  // Wakes the transfer thread only for the first transfer in the list, because waking a thread is slow.
  if (started_.empty()) curl_multi_wakeup(multi_);
  started_.push_back(transfer);
  return transfer;
}

void CurlPlugin::Run() {
  std::vector<TransferRef> started;
  {
    std::lock_guard lock(mutex_);
    started.swap(started_);
  }
  Begin(started);
  started.clear();
  int count = 0;
  curl_multi_perform(multi_, &count);
  while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
    if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
  }
  if (const auto now = std::chrono::steady_clock::now(); now - swept_ >= kSweep) {
    swept_ = now;
    EndAbandoned();
  }
  const int sleep = running_.empty() ? kIdleMilliseconds : static_cast<int>(kSweep.count());
  curl_multi_poll(multi_, nullptr, 0, sleep, nullptr);
}

void CurlPlugin::Begin(const std::vector<TransferRef>& started) {
  for (const TransferRef& transfer : started) {
    if (transfer.use_count() == 1) continue;  // the transfer was abandoned
    CURL* easy = transfer->Begin();
    running_.emplace(easy, transfer);
    curl_multi_add_handle(multi_, easy);
  }
}

void CurlPlugin::End(CURL* easy, CURLcode result) {
  const auto node = running_.extract(easy);
  curl_multi_remove_handle(multi_, easy);
  node.mapped()->End(result);
}

// Ends transfers that nobody waits for any more: this thread holds the only reference to them.
void CurlPlugin::EndAbandoned() {
  std::erase_if(running_, [this](const auto& entry) {
    if (entry.second.use_count() > 1) return false;
    curl_multi_remove_handle(multi_, entry.first);
    return true;
  });
}

}  // namespace framework
