#include "engine/address/address.h"

#include <curl/curl.h>

#include <cstring>
#include <memory>

namespace engine {

namespace {

std::string Take(char* text, std::size_t size) {
  const std::unique_ptr<char, decltype(&curl_free)> owned(text, curl_free);
  return std::string(text, size);
}

}  // namespace

// An empty text returns early, because curl takes a length of 0 for "up to the terminating zero".
std::string Escaped(std::string_view text) {
  if (text.empty()) return "";
  char* escaped = curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size()));
  return Take(escaped, std::strlen(escaped));
}

std::string Unescaped(std::string_view text) {
  if (text.empty()) return "";
  int size = 0;
  char* plain = curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &size);
  return Take(plain, static_cast<std::size_t>(size));
}

}  // namespace engine
