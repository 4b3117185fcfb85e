/*
 * Carries one request from Start to its callback, with the reply fetched from the server or read
 * from the file cache. Start calls Send; after that, each Update checks whether the answer is
 * there, the time is up or a full folder has room again. A cached download takes two steps: the
 * transfer fills the file, then read_ loads it into body_, just as for a file found in the cache.
 * Finish runs the callbacks while the reply can still be read.
 */
#include "framework/connection/connector.h"

#include <spdlog/spdlog.h>

#include <charconv>

#include "engine/files/full_folders.h"
#include "engine/log/exceptions.h"
#include "engine/scene/engine.h"
#include "engine/scene/now.h"
#include "framework/cache/file_cache.h"
#include "framework/objects/call.h"

namespace framework {

using engine::FullFolders;

namespace {

constexpr int kUnavailable = 503;

// Returns the size of a reply as announced by the server, or 0 if it isn't announced.
std::uintmax_t SizeOf(const Transfer& reply) {
  const std::string* text = reply.Header("content-length");
  std::uintmax_t size = 0;
  // Text that isn't a number, or is too large a one, leaves size at 0.
  if (text != nullptr) std::from_chars(text->data(), text->data() + text->size(), size);
  return size;
}

}  // namespace

void Connector::Start(Request request, Callback onFinish, Callback onError) {
  request_ = std::move(request);
  onFinish_ = std::move(onFinish);
  onError_ = std::move(onError);
  error_ = Error::None;
  connecting_ = true;
  Send();
}

void Connector::Send() {
  // Send runs again when a full folder has room, so the wait doesn't count towards the timeout.
  startTime_ = engine::RealTime();
  waitsForRoom_ = false;
  status_ = 0;
  errorText_.clear();
  body_.clear();
  transfer_ = nullptr;
  if (request_.cached) {
    request_.file = FileCache::GetCacheFilePath(request_.url);
    if (FileCache::HasCache(request_.url)) {
      status_ = 200;
      read_ = FileRead::Start(request_.file);
      return;
    }
  }
  waitsForRoom_ = !request_.file.empty() && FullFolders::Has(request_.file.parent_path());
  if (waitsForRoom_) return;
  transfer_ = Client::Send(request_);
  // The client refuses a malformed request, which then fails with a timeout.
  if (transfer_ == nullptr) spdlog::error("{}: the request is refused", request_.url);
}

bool Connector::Update() {
  if (!connecting_) return false;
  if (waitsForRoom_) {
    if (!FullFolders::Has(request_.file.parent_path())) Send();
  } else if (IsAnswered()) {
    waitsForRoom_ = status_ == Transfer::kDiskFull &&
                    FullFolders::Report(request_.file.parent_path(), SizeOf(*transfer_));
    if (!waitsForRoom_) Finish(status_ < 0 ? Error::Network : Error::None);
  } else if (request_.timeout > 0 && engine::RealTime() - startTime_ >= request_.timeout) {
    Finish(Error::Timeout);
  }
  return true;
}

bool Connector::IsAnswered() {
  if (read_ == nullptr) return transfer_ != nullptr && transfer_->isDone() && TakeReply();
  if (!read_->isDone()) return false;
  TakeFile();
  return true;
}

// Takes over the result of the transfer. Returns false while the body still has to be read from the cache.
bool Connector::TakeReply() {
  status_ = transfer_->code;
  errorText_ = transfer_->error;
  if (status_ < 0) return true;
  if (status_ != 200 || request_.file.empty()) {  // an error page may tell the reason
    body_ = transfer_->body;                      // copied: the transfer may be shared
    return true;
  }
  if (!request_.cached) return true;
  try {
    // Entered before it is read. An exception, such as for a file that is gone, becomes status 503
    // instead of leaving Update.
    FileCache::AddCacheDBEntry(request_.url, request_.file, ExpiryOf(*transfer_));
  } catch (const std::exception& e) {  // another request may have removed the file
    spdlog::warn("{} can't be cached: {}", request_.url, e.what());
    status_ = kUnavailable;
    errorText_ = e.what();
    return true;
  }
  read_ = FileRead::Start(request_.file);
  // read_ is set now, so the next IsAnswered waits for the file instead of the transfer.
  return false;
}

void Connector::TakeFile() {
  const std::shared_ptr<FileRead> read = std::exchange(read_, nullptr);
  body_ = std::move(read->data);
  if (read->error.empty()) return;
  spdlog::warn("a cached file is lost: {}", read->error);
  // Removed from the cache so that the next request can download it again.
  RejectCachedFile();
  status_ = kUnavailable;
  errorText_ = read->error;
}

std::string Connector::Header(const char* name) const {
  // A reply read straight from the cache has no transfer, so its headers all come out empty.
  const std::string* value = transfer_ != nullptr && transfer_->isDone() ? transfer_->Header(name) : nullptr;
  return value != nullptr ? *value : "";
}

void Connector::RejectCachedFile() {
  if (request_.cached) FileCache::RemoveCacheByFilepath(request_.url, request_.file);
}

void Connector::Cancel() {
  cancelled_ = true;
  if (finishing_) return;  // the callback that called this may still read the reply
  connecting_ = false;
  transfer_ = nullptr;
  read_ = nullptr;
  std::exchange(onFinish_, nullptr);
  std::exchange(onError_, nullptr);
}

void Connector::Finish(Error error) {
  finishing_ = true;
  // Tells after the call whether the callback itself cancelled; onError must not run then.
  cancelled_ = false;
  const Callback onFinish = std::exchange(onFinish_, nullptr), onError = std::exchange(onError_, nullptr);
  error_ = error;
  const bool answered =
      engine::Try("request callback", [&] { Call(error == Error::None ? onFinish : onError, this); });
  // A callback that threw is followed by onError with Fatal, even if it was onError itself.
  if (!answered && !cancelled_) {
    error_ = Error::Fatal;
    engine::Try("request callback", [&] { Call(onError, this); });
  }
  // connecting_ stays true during the callbacks, so the manager counts the connector as busy until
  // they return.
  finishing_ = connecting_ = false;
  transfer_ = nullptr;
  read_ = nullptr;
}

}  // namespace framework
