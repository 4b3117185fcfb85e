#include "framework/http/form_data.h"

#include <fmt/format.h>

#include <random>
#include <stdexcept>
#include <string_view>

namespace framework {
namespace {

// Names come from the player's device. A quote or line break in one would end the header early.
std::string Quoted(std::string_view name) {
  std::string text = "\"";
  for (const char c : name) {
    if (c == '"' || c == '\r' || c == '\n') {
      text += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    } else {
      text += c;
    }
  }
  return text + "\"";
}

const std::string& Or(const std::string& text, const std::string& fallback) {
  return text.empty() ? fallback : text;
}

}  // namespace

FormData::FormData() {
  constexpr std::string_view kLetters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
  static std::random_device random;
  std::uniform_int_distribution<std::size_t> letter(0, kLetters.size() - 1);
  for (int i = 0; i < 40; ++i) boundary += kLetters[letter(random)];
}

std::optional<std::string> FormData::ToByte() const {
  std::string body;
  ForEachPart([&](const char*, const FormDataRow& row, const FormDataFile* file) {
    body += "\r\n--" + boundary + "\r\nContent-Disposition: form-data";
    if (!row.fieldName.empty()) body += "; name=" + Quoted(row.fieldName);
    if (file != nullptr) {
      if (file->data.empty()) {
        throw std::invalid_argument("Cannot create a multipart form file section without body data");
      }
      body += "; filename=" + Quoted(Or(file->fileName, "file.dat"));
      body += "\r\nContent-Type: " + Or(file->mimeType, "application/octet-stream");
    }
    body += "\r\n\r\n" + row.data;
  });
  if (body.empty()) return std::nullopt;
  return body + "\r\n--" + boundary + "--\r\n";
}

std::vector<std::pair<std::string, std::string>> FormData::ToDictionary() const {
  std::vector<std::pair<std::string, std::string>> parts;
  ForEachPart([&](const char* member, const FormDataRow& row, const FormDataFile*) {
    parts.emplace_back(member, row.data);
  });
  return parts;
}

}  // namespace framework
