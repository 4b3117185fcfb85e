#include "framework/connection/connector.h"

#include <spdlog/spdlog.h>

#include <charconv>

#include "engine/files/full_folders.h"
#include "engine/scene/engine.h"
#include "engine/scene/event.h"
#include "engine/scene/now.h"
#include "framework/cache/file_cache.h"
#include "framework/objects/call.h"

namespace framework {

using engine::FullFolders;

namespace {

constexpr int kUnavailable = 503;

// The size of a reply as the server tells it; 0 where it doesn't.
std::uintmax_t SizeOf(const Transfer& reply) {
  const std::string* text = reply.Header("content-length");
  std::uintmax_t size = 0;
  if (text != nullptr) std::from_chars(text->data(), text->data() + text->size(), size);
  return size;
}

}  // namespace

void Connector::Start(Request request, Callback onFinish, Callback onError) {
  m_Request = std::move(request);
  m_OnFinish = std::move(onFinish);
  m_OnError = std::move(onError);
  m_Error = Error::None;
  m_Connecting = true;
  Send();
}

void Connector::Send() {
  m_StartTime = engine::RealTime();
  m_WaitsForRoom = false;
  m_Status = 0;
  m_ErrorText.clear();
  m_Body.clear();
  m_Transfer = nullptr;
  if (m_Request.cached) {
    m_Request.file = FileCache::GetCacheFilePath(m_Request.url);
    if (FileCache::HasCache(m_Request.url)) {
      m_Status = 200;
      m_Read = FileRead::Start(m_Request.file);
      return;
    }
  }
  m_WaitsForRoom = !m_Request.file.empty() && FullFolders::Has(m_Request.file.parent_path());
  if (m_WaitsForRoom) return;
  m_Transfer = Client::Send(m_Request);
  // A refused request ends by its time-out.
  if (m_Transfer == nullptr) spdlog::error("{}: the request is refused", m_Request.url);
}

bool Connector::Update() {
  if (!m_Connecting) return false;
  if (m_WaitsForRoom) {
    if (!FullFolders::Has(m_Request.file.parent_path())) Send();
  } else if (IsAnswered()) {
    m_WaitsForRoom = m_Status == Transfer::kDiskFull &&
                     FullFolders::Report(m_Request.file.parent_path(), SizeOf(*m_Transfer));
    if (!m_WaitsForRoom) Finish(m_Status < 0 ? Error::Network : Error::None);
  } else if (m_Request.timeout > 0 && engine::RealTime() - m_StartTime >= m_Request.timeout) {
    Finish(Error::Timeout);
  }
  return true;
}

bool Connector::IsAnswered() {
  if (m_Read == nullptr) return m_Transfer != nullptr && m_Transfer->isDone() && TakeReply();
  if (!m_Read->isDone()) return false;
  TakeFile();
  return true;
}

// False while the body still has to be read from the cache.
bool Connector::TakeReply() {
  m_Status = m_Transfer->code;
  m_ErrorText = m_Transfer->error;
  if (m_Status < 0) return true;
  if (m_Status != 200 || m_Request.file.empty()) {  // an error page may hold the server's reason
    m_Body = m_Transfer->body;                      // which others may watch
    return true;
  }
  if (!m_Request.cached) return true;
  try {
    FileCache::AddCacheDBEntry(m_Request.url, m_Request.file, ExpiryOf(*m_Transfer));
  } catch (const std::exception& e) {  // another request may have removed the file
    spdlog::warn("{} can't be cached: {}", m_Request.url, e.what());
    m_Status = kUnavailable;
    m_ErrorText = e.what();
    return true;
  }
  m_Read = FileRead::Start(m_Request.file);
  return false;
}

void Connector::TakeFile() {
  const std::shared_ptr<FileRead> read = std::exchange(m_Read, nullptr);
  m_Body = std::move(read->data);
  if (read->error.empty()) return;
  spdlog::warn("a cached file is lost: {}", read->error);
  RejectCachedFile();
  m_Status = kUnavailable;
  m_ErrorText = read->error;
}

std::string Connector::Header(const char* name) const {
  const std::string* value =
      m_Transfer != nullptr && m_Transfer->isDone() ? m_Transfer->Header(name) : nullptr;
  return value != nullptr ? *value : "";
}

void Connector::RejectCachedFile() {
  if (m_Request.cached) FileCache::RemoveCacheByFilepath(m_Request.url, m_Request.file);
}

void Connector::Cancel() {
  m_Cancelled = true;
  if (m_Finishing) return;  // a callback that ends everything still reads its own reply
  m_Connecting = false;
  m_Transfer = nullptr;
  m_Read = nullptr;
  std::exchange(m_OnFinish, nullptr);
  std::exchange(m_OnError, nullptr);
}

void Connector::Finish(Error error) {
  m_Finishing = true;
  m_Cancelled = false;
  const Callback onFinish = std::exchange(m_OnFinish, nullptr), onError = std::exchange(m_OnError, nullptr);
  m_Error = error;
  const bool answered =
      engine::Try("request callback", [&] { Call(error == Error::None ? onFinish : onError, this); });
  if (!answered && !m_Cancelled) {
    m_Error = Error::Fatal;
    engine::Try("request callback", [&] { Call(onError, this); });
  }
  m_Finishing = m_Connecting = false;
  m_Transfer = nullptr;
  m_Read = nullptr;
}

}  // namespace framework
