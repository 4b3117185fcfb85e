#pragma once

#include <curl/curl.h>

#include <filesystem>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/files/part_file.h"
#include "framework/http/client.h"

namespace framework {

// Limits for the unpacked body of a reply, in bytes. A larger reply ends the transfer.
struct BodyLimits {
  std::size_t memory = 64 << 20;
  std::size_t file = 1 << 30;
};

// A transfer by libcurl. Belongs to the transfer thread until it is done.
class CurlTransfer : public Transfer {
 public:
  CurlTransfer(Request request, const BodyLimits& limits);
  ~CurlTransfer() override;
  CurlTransfer(const CurlTransfer&) = delete;
  CurlTransfer& operator=(const CurlTransfer&) = delete;

  CURL* Begin();
  void End(CURLcode result);
  void Drop();  // frees the curl handles without reporting a result

 private:
  void SetBody();
  void TakeError(const std::exception& e);
  static std::size_t OnHeader(char* line, std::size_t, std::size_t size, void* self);
  static std::size_t OnBody(char* bytes, std::size_t, std::size_t size, void* self);
  void TakeHeader(std::string_view line);
  void TakeBody(std::string_view bytes);
  void Complete();
  bool StoresFile() const;

  BodyLimits limits_;
  curl_slist* sentHeaders_ = nullptr;
  curl_mime* form_ = nullptr;

  CURL* easy_ = nullptr;
  char errorText_[CURL_ERROR_SIZE] = "";
  std::size_t headerSize_ = 0, bodySize_ = 0;
  bool diskFull_ = false;
  std::optional<engine::PartFile> part_;
};

}  // namespace framework
