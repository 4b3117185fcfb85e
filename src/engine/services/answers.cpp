#include "engine/services/answers.h"

#include <fmt/format.h>
#include <sys/random.h>

#include <stdexcept>

namespace engine {

std::string RandomHex(std::size_t bytes) {
  std::string random(bytes, '\0');
  if (getentropy(random.data(), random.size()) != 0) throw std::runtime_error("no random numbers");
  std::string text;
  for (const char byte : random) text += fmt::format("{:02x}", static_cast<unsigned char>(byte));
  return text;
}

}  // namespace engine
