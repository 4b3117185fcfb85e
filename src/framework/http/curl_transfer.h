#pragma once

#include <curl/curl.h>

#include <filesystem>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/files/part_file.h"
#include "framework/http/plugin.h"
#include "framework/http/zip_utility.h"

namespace Fwk::Network::Mhttp {

// How much a server may send before its transfer is ended.
struct BodyLimits {
  std::size_t memory = 64 << 20;
  std::size_t file = 1 << 30;  // unpacked
};

// One request and its reply. Belongs to the transfer thread from Begin to End, and to the main thread before
// and after.
class CurlTransfer {
 public:
  CurlTransfer(std::string id, std::string url, std::string method, const Headers& headers,
               std::optional<std::string> body, std::filesystem::path file, const BodyLimits& limits);
  ~CurlTransfer();
  CurlTransfer(const CurlTransfer&) = delete;
  CurlTransfer& operator=(const CurlTransfer&) = delete;

  CURL* Begin();
  void End(CURLcode result);
  CURL* easy() const { return easy_; }  // while under way

  const std::string id;
  int code = 0;
  std::string error;
  std::string received;  // the body, unless it went to the file
  const std::string* Header(const std::string& key) const;

 private:
  void TakeError(const std::exception& e);
  static std::size_t OnHeader(char* line, std::size_t, std::size_t size, void* self);
  static std::size_t OnBody(char* bytes, std::size_t, std::size_t size, void* self);
  void TakeHeader(std::string_view line);
  void TakeBody(std::string_view bytes);
  void Store(std::string_view bytes);
  void Complete();
  bool StoresFile() const;

  std::string url_, method_;
  std::optional<std::string> body_;
  std::filesystem::path file_;
  BodyLimits limits_;
  curl_slist* headers_ = nullptr;

  CURL* easy_ = nullptr;
  char errorText_[CURL_ERROR_SIZE] = "";
  std::vector<std::pair<std::string, std::string>> replyHeaders_;
  std::size_t headerSize_ = 0, bodySize_ = 0;
  bool bodyBegun_ = false, diskFull_ = false;
  std::optional<GzipStream> gzip_;
  std::optional<engine::PartFile> part_;
};

}  // namespace Fwk::Network::Mhttp
