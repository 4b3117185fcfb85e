#pragma once

#include <string>
#include <string_view>

namespace framework {

// Obscures text that is stored on the device: AES in CBC mode with zero padding, as Base64. All texts share
// one initialisation vector, on which texts stored by earlier versions rely, so this is not safe enough for
// secrets. No operation throws; unreadable input gives an empty result.
class Crypto {
 public:
  // Takes an ASCII key of 16, 24 or 32 characters and an `iv` of 16. Throws std::invalid_argument for
  // anything else.
  Crypto(std::string key, std::string iv);

  std::string EncryptText(std::string_view data) const;
  // Removes NUL characters at the end, because they can't be told from padding.
  std::string DecryptText(std::string_view data) const;

  std::string EncryptBinary(std::string_view bytes) const;
  std::string DecryptBinary(std::string_view data) const;

 private:
  enum class Direction { Decrypt, Encrypt };
  std::string Run(Direction direction, std::string data) const;

  std::string key_, iv_;
};

}  // namespace framework
