#pragma once

#include <cstdlib>

#include "network/request/network_error.h"

namespace server {

namespace NetworkError = network::NetworkError;

// An error code, which the game stores as text and sends as a number.
struct ErrorCode {
  ErrorCode(const char* text) : number(std::atoi(text)) {}
  ErrorCode(int value) : number(value) {}
  int number;
};

}  // namespace server
