#pragma once

#include <string>
#include <string_view>

namespace framework {

// Hides text that is kept on the device: AES in CBC mode with zero padding, as Base64. The initialisation
// vector is the same for every text, and text stored by earlier versions relies on that: good against a
// glance, no place for secrets. No operation fails; what can't be read comes back empty.
class Crypto {
 public:
  // ASCII: a key of 16, 24 or 32 characters and an iv of 16. Throws std::invalid_argument for others.
  Crypto(std::string key, std::string iv);

  std::string EncryptText(std::string_view data) const;
  // Without the NUL characters that the text may have ended in.
  std::string DecryptText(std::string_view data) const;

  std::string EncryptBinary(std::string_view bytes) const;
  std::string DecryptBinary(std::string_view data) const;

 private:
  enum class Direction { Decrypt, Encrypt };
  std::string Run(Direction direction, std::string data) const;

  std::string key_, iv_;
};

}  // namespace framework
