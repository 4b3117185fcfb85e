#pragma once

#include <cstddef>
#include <string>

// Random values from the system's generator, which are fit for secrets; at most 256 bytes at a time. Throws
// std::runtime_error if the generator fails.
namespace engine {

std::string RandomBytes(std::size_t count);
std::string RandomHex(std::size_t bytes);  // two lower-case digits a byte
std::string RandomGuid();                  // 36 characters in lower case, 8-4-4-4-12

}  // namespace engine
