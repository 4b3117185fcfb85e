#include "framework/text/crypto.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>
#include <charconv>
#include <memory>
#include <stdexcept>

#include "engine/unicode/utf8.h"

namespace framework {
namespace {

constexpr std::size_t kBlock = 16;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

const EVP_CIPHER* CipherFor(std::size_t keySize) {
  switch (keySize) {
    case 16:
      return EVP_aes_128_cbc();
    case 24:
      return EVP_aes_192_cbc();
    case 32:
      return EVP_aes_256_cbc();
    default:
      return nullptr;
  }
}

bool IsAscii(std::string_view text) {
  return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) < 0x80; });
}

bool IsUtf8(std::string_view text) { return engine::EncodeUtf8(engine::DecodeUtf8(text)) == text; }

std::string ToBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size())));
  return text;
}

std::string FromBase64(std::string_view text) {
  std::string bytes(text.size() / 4 * 3 + 3, '\0');
  const int size = EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size()));
  const std::size_t padding = text.size() - std::min(text.find_last_not_of('=') + 1, text.size());
  bytes.resize(size < 0 || padding > 2 ? 0 : size - padding);
  return bytes;
}

void TrimNuls(std::string& text) { text.resize(text.find_last_not_of('\0') + 1); }

}  // namespace

Crypto::Crypto(std::string key, std::string iv) : key_(std::move(key)), iv_(std::move(iv)) {
  if (CipherFor(key_.size()) == nullptr || iv_.size() != kBlock || !IsAscii(key_ + iv_)) {
    throw std::invalid_argument("not a key and initialisation vector of AES");
  }
}

std::string Crypto::EncryptText(std::string_view data) const {
  if (!IsUtf8(data)) return "";
  std::string padded(data);
  padded.resize((data.size() + kBlock - 1) / kBlock * kBlock);
  return ToBase64(Run(Direction::Encrypt, std::move(padded)));
}

std::string Crypto::DecryptText(std::string_view data) const {
  std::string text = Run(Direction::Decrypt, FromBase64(data));
  TrimNuls(text);
  return IsUtf8(text) ? text : "";
}

std::string Crypto::EncryptBinary(std::string_view bytes) const {
  return EncryptText(fmt::format("{:02X}", fmt::join(Bytes(bytes), Bytes(bytes) + bytes.size(), "")));
}

std::string Crypto::DecryptBinary(std::string_view data) const {
  const std::string digits = DecryptText(data.substr(0, data.find_last_not_of('\0') + 1));
  std::string bytes;
  for (std::size_t i = 0; i + 1 < digits.size(); i += 2) {
    unsigned char byte = 0;
    const char* end = digits.data() + i + 2;
    if (std::from_chars(end - 2, end, byte, 16).ptr != end) return "";
    bytes += static_cast<char>(byte);
  }
  return bytes;
}

// Returns an empty text if the data isn't a whole number of blocks.
std::string Crypto::Run(Direction direction, std::string data) const {
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                EVP_CIPHER_CTX_free);
  std::string result(data.size() + kBlock, '\0');
  int size = 0, last = 0;
  const bool done =
      EVP_CipherInit_ex(context.get(), CipherFor(key_.size()), nullptr, Bytes(std::string_view(key_)),
                        Bytes(std::string_view(iv_)), direction == Direction::Encrypt) &&
      EVP_CIPHER_CTX_set_padding(context.get(), 0) &&
      EVP_CipherUpdate(context.get(), Bytes(result), &size, Bytes(std::string_view(data)),
                       static_cast<int>(data.size())) &&
      EVP_CipherFinal_ex(context.get(), Bytes(result) + size, &last);
  result.resize(done ? size + last : 0);
  return result;
}

}  // namespace framework
