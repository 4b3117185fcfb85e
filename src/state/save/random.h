#pragma once

#include <cstddef>
#include <string>

namespace App::Work {

// From a generator fit for secrets. Throws std::runtime_error when the system has none.
std::string RandomBytes(std::size_t length);
std::string RandomGuid();  // 36 characters in lower case, 8-4-4-4-12

}  // namespace App::Work
