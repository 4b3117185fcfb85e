#include "framework/text/sha256.h"

#include <fmt/format.h>
#include <openssl/sha.h>

namespace framework {

std::string Sha256(std::string_view bytes) {
  unsigned char hash[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), hash);
  return fmt::format("{:02x}", fmt::join(hash, ""));
}

}  // namespace framework
