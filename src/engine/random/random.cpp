#include "engine/random/random.h"

#include <fmt/format.h>
#include <sys/random.h>

#include <stdexcept>

namespace engine {

namespace {

std::string Hex(std::string_view bytes) {
  std::string text;
  for (const unsigned char byte : bytes) text += fmt::format("{:02x}", byte);
  return text;
}

}  // namespace

std::string RandomBytes(std::size_t count) {
  std::string bytes(count, '\0');
  if (getentropy(bytes.data(), count) != 0) throw std::runtime_error("no random numbers");
  return bytes;
}

std::string RandomHex(std::size_t bytes) { return Hex(RandomBytes(bytes)); }

std::string RandomGuid() {
  std::string bytes = RandomBytes(16);
  bytes[6] = static_cast<char>((bytes[6] & 0x0f) | 0x40);  // marks version 4: random
  bytes[8] = static_cast<char>((bytes[8] & 0x3f) | 0x80);
  std::string text = Hex(bytes);
  for (const std::size_t dash : {8, 13, 18, 23}) text.insert(dash, 1, '-');
  return text;
}

}  // namespace engine
