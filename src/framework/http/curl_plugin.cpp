#include "framework/http/curl_plugin.h"

#include <algorithm>

namespace Fwk::Network::Mhttp {
namespace {

constexpr long kMaxConnections = 64;  // further transfers wait for one to end

bool HasLineBreak(const std::string& text) {
  return text.find_first_of(std::string("\r\n\0", 3)) != text.npos;
}

}  // namespace

CurlPlugin::CurlPlugin(BodyLimits limits) : limits_(limits) {
  curl_global_init(CURL_GLOBAL_DEFAULT);
  multi_ = curl_multi_init();
  curl_multi_setopt(multi_, CURLMOPT_MAX_TOTAL_CONNECTIONS, kMaxConnections);
  thread_ = std::thread(&CurlPlugin::Run, this);
}

CurlPlugin::~CurlPlugin() {
  {
    std::lock_guard lock(mutex_);
    stopping_ = true;
  }
  curl_multi_wakeup(multi_);
  thread_.join();
  for (const auto& [easy, transfer] : running_) curl_multi_remove_handle(multi_, easy);
  running_.clear();
  curl_multi_cleanup(multi_);
}

bool CurlPlugin::execute(const std::string& id, const std::string& url, const std::string& method,
                         const Headers& headers, std::optional<std::string> body,
                         const std::filesystem::path& file) {
  // A line break would smuggle in further headers, or a whole request.
  const auto broken = [](const auto& header) {
    return HasLineBreak(header.first) || HasLineBreak(header.second);
  };
  if (url.empty() || HasLineBreak(url) || std::any_of(headers.begin(), headers.end(), broken)) return false;

  const auto transfer =
      std::make_shared<CurlTransfer>(id, url, method, headers, std::move(body), file, limits_);
  std::lock_guard lock(mutex_);
  if (!transfers_.try_emplace(id, Entry{transfer}).second) return false;
  Order(started_, transfer);
  return true;
}

// The first order since the thread last took them wakes it; that costs more than all else here.
void CurlPlugin::Order(std::vector<Transfer>& list, const Transfer& transfer) {
  if (started_.empty() && dropped_.empty()) curl_multi_wakeup(multi_);
  list.push_back(transfer);
}

void CurlPlugin::Run() {
  for (;;) {
    {
      std::lock_guard lock(mutex_);
      if (stopping_) return;
    }
    TakeOrders();
    int count = 0;
    curl_multi_perform(multi_, &count);
    while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
      if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
    }
    curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
  }
}

void CurlPlugin::TakeOrders() {
  std::vector<Transfer> started, dropped;
  {
    std::lock_guard lock(mutex_);
    started.swap(started_);
    dropped.swap(dropped_);
  }
  for (const Transfer& transfer : started) {
    CURL* easy = transfer->Begin();
    running_.emplace(easy, transfer);
    curl_multi_add_handle(multi_, easy);
  }
  for (const Transfer& transfer : dropped) {
    if (running_.erase(transfer->easy()) > 0) curl_multi_remove_handle(multi_, transfer->easy());
  }
}

void CurlPlugin::Finish(CURL* easy, CURLcode result) {
  const auto node = running_.extract(easy);
  const Transfer transfer = node.mapped();
  curl_multi_remove_handle(multi_, easy);
  transfer->End(result);

  std::lock_guard lock(mutex_);
  const auto entry = transfers_.find(transfer->id);
  if (entry == transfers_.end()) return;  // dropped meanwhile
  entry->second.finished = true;
  finished_.push_back(transfer->id);
}

std::optional<std::string> CurlPlugin::popFinished() {
  std::lock_guard lock(mutex_);
  if (finished_.empty()) return std::nullopt;
  std::string id = std::move(finished_.front());
  finished_.pop_front();
  return id;
}

CurlPlugin::Transfer CurlPlugin::Finished(const std::string& id) {
  std::lock_guard lock(mutex_);
  const auto entry = transfers_.find(id);
  return entry != transfers_.end() && entry->second.finished ? entry->second.transfer : nullptr;
}

int CurlPlugin::code(const std::string& id) {
  const Transfer transfer = Finished(id);
  return transfer != nullptr ? transfer->code : 0;
}

std::string CurlPlugin::error(const std::string& id) {
  const Transfer transfer = Finished(id);
  return transfer != nullptr ? transfer->error : "";
}

std::optional<std::string> CurlPlugin::body(const std::string& id) {
  const Transfer transfer = Finished(id);
  if (transfer == nullptr || transfer->code < 0) return std::nullopt;
  return transfer->received;
}

std::string CurlPlugin::header(const std::string& id, const std::string& key) {
  const Transfer transfer = Finished(id);
  const std::string* value = transfer != nullptr ? transfer->Header(key) : nullptr;
  return value != nullptr ? *value : "";
}

void CurlPlugin::endResponse(const std::string& id) {
  std::lock_guard lock(mutex_);
  const auto entry = transfers_.find(id);
  if (entry == transfers_.end()) return;
  if (!entry->second.finished) Order(dropped_, entry->second.transfer);
  transfers_.erase(entry);
}

}  // namespace Fwk::Network::Mhttp
