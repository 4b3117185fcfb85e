#include "framework/http/download_handler.h"

#include <curl/curl.h>
#include <spdlog/spdlog.h>

#include <charconv>
#include <cstdint>
#include <cstring>
#include <stdexcept>

#include "framework/http/web_request_bridge.h"
#include "framework/http/zip_utility.h"

namespace Fwk::Network {

bool DownloadHandlerMaybeCompressedBuffer::ReceiveData(std::string piece) {
  if (piece.empty() || !m_Stream) return false;
  if (m_Stream->empty()) {
    m_Stream = std::move(piece);
  } else {
    *m_Stream += piece;
  }
  return true;
}

void DownloadHandlerMaybeCompressedBuffer::CompleteContent() {
  if (!m_Stream) return;
  std::string bytes = *std::exchange(m_Stream, std::nullopt);
  const bool packed = m_ParentRequest.GetResponseHeader("Content-Encoding").find("gzip") != std::string::npos;
  m_Buffer = packed ? ZipUtility::UnzipRead(bytes, kMaxUnpacked) : std::move(bytes);
}

const std::string* DownloadHandlerMaybeCompressedBuffer::data() {
  if (!m_ParentRequest.finished()) return nullptr;
  if (!m_Buffer) CompleteContent();
  if (!m_Buffer) {
    throw std::runtime_error("DownloadHandlerMaybeCompressedBuffer: invalid state: stream not created");
  }
  return &*m_Buffer;
}

std::chrono::system_clock::time_point CacheableDownloadHandler::GetExpireFrom(
    const WebRequestBridge& bridge) {
  using std::chrono::system_clock;
  const std::time_t date = curl_getdate(bridge.GetResponseHeader("date").c_str(), nullptr);
  const std::string control = bridge.GetResponseHeader("cache-control");
  if (const char* age = strcasestr(control.c_str(), "max-age="); date != -1 && age != nullptr) {
    const char* digits = std::strchr(age, '=') + 1;
    std::uint32_t seconds = 0;
    if (std::from_chars(digits, control.c_str() + control.size(), seconds).ec == std::errc() &&
        seconds <= INT32_MAX) {
      return system_clock::from_time_t(date) + std::chrono::seconds(seconds);
    }
  }
  spdlog::warn("invalid cache response:{}", bridge.url());
  return system_clock::now() + std::chrono::years(1);
}

}  // namespace Fwk::Network
