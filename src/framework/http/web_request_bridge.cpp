#include "framework/http/web_request_bridge.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include "framework/cache/file_cache.h"

namespace Fwk::Network {

using Core::FileCache;
using Mhttp::CacheResponse;
using Mhttp::Client;

namespace {
constexpr std::uintmax_t kLeastRoom = 256 << 10;  // bytes, for the index of a cache to grow
}

WebRequestBridge::WebRequestBridge(const std::string& url) : request_(std::make_shared<Client::Request>()) {
  request_->url = url;
}

void WebRequestBridge::SendWebRequest() {
  progress_ = RequestProgress::Mhttp;
  forceStatusCode_ = 0;
  if (ProcessRequest()) response_ = Client::Send(request_);
}

// Whether there is anything to send.
bool WebRequestBridge::ProcessRequest() {
  switch (downloadHandler->target()) {
    case DownloadHandler::Target::Memory:
      return true;
    case DownloadHandler::Target::File:
      filepath_ = downloadHandler->path();
      break;
    case DownloadHandler::Target::Cache:
      filepath_ = FileCache::GetCacheFilePath(url());
      if (FileCache::HasCache(url())) {
        response_ = CacheResponse::FromCacheFileRead();
        ProcessResponse(true);
        return false;
      }
      break;
  }
  request_->filepath = filepath_;
  return true;
}

bool WebRequestBridge::isDone() {
  const bool answered = response_ != nullptr && response_->isDone;
  if (progress_ == RequestProgress::Mhttp && answered) ProcessResponse(false);
  if (progress_ == RequestProgress::FileRead && processor_->isDone()) ProcessFile();
  return finished();
}

void WebRequestBridge::ProcessResponse(bool useCache) {
  progress_ = RequestProgress::End;
  if (response_->isNetworkError()) return;
  const bool stored = !filepath_.empty() && response_->code() == 200;
  if (!stored) {  // an error page of a cacheable request too: it may hold the server's reason
    Deliver(response_->data().value_or(""));
    return;
  }
  if (downloadHandler->target() == DownloadHandler::Target::File) return;
  if (!useCache) {
    try {
      FileCache::AddCacheDBEntry(url(), filepath_, CacheableDownloadHandler::GetExpireFrom(*this));
    } catch (const std::exception&) {
      spdlog::warn("AddCacheDBEntry: other request got error may remove file: id={}|{}|{}|{}|{}", id_,
                   response_->code(), response_->error(), url(), response_->isNetworkError());
      std::error_code none;
      const bool full = std::filesystem::space(filepath_.parent_path(), none).available < kLeastRoom;
      forceStatusCode_ = full && !none ? Mhttp::Plugin::kDiskFull : 503;
      return;
    }
  }
  processor_ = FileRead::Start(filepath_);
  progress_ = RequestProgress::FileRead;
}

void WebRequestBridge::ProcessFile() {
  progress_ = RequestProgress::End;
  const std::shared_ptr<FileRead> read = std::exchange(processor_, nullptr);
  if (read->error.empty()) {
    Deliver(std::move(read->data));
    return;
  }
  RejectCachedFile();
  if (std::dynamic_pointer_cast<CacheResponse>(response_) != nullptr) {
    response_ = CacheResponse::FromCacheFileRead(read->error);
  } else {
    spdlog::warn("a file just downloaded is lost: {}", read->error);
    forceStatusCode_ = 503;
  }
}

// A body that can't be unpacked counts as one that didn't arrive.
void WebRequestBridge::Deliver(std::string body) {
  try {
    downloadHandler->ReceiveData(std::move(body));
    downloadHandler->CompleteContent();
  } catch (const std::exception&) {
    forceStatusCode_ = Mhttp::Plugin::kConnectionBroken;
  }
}

void WebRequestBridge::RejectCachedFile() {
  if (downloadHandler->target() == DownloadHandler::Target::Cache) {
    FileCache::RemoveCacheByFilepath(url(), FileCache::GetCacheFilePath(url()));
  }
}

void WebRequestBridge::Abort() {
  if (response_ != nullptr) response_->Abort();
}

bool WebRequestBridge::isNetworkError() const {
  return response_ != nullptr && (forceStatusCode_ < 0 || response_->isNetworkError());
}

bool WebRequestBridge::isHttpError() const {
  return response_ != nullptr && (response_->code() < 200 || response_->code() > 300);
}

std::string WebRequestBridge::error() const {
  if (response_ == nullptr) return "";
  if (forceStatusCode_ != 0 && forceStatusCode_ != 200) {
    return fmt::format("force set error status:{}", forceStatusCode_);
  }
  return response_->error();
}

int WebRequestBridge::responseCode() const {
  if (forceStatusCode_ != 0) return forceStatusCode_;
  return response_ != nullptr ? response_->code() : 0;
}

std::string WebRequestBridge::GetResponseHeader(const std::string& key) const {
  return response_ != nullptr ? response_->header(key) : "";
}

}  // namespace Fwk::Network
