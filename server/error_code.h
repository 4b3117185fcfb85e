#pragma once

#include <cstdlib>

#include "network/request/network_error.h"

namespace server {

namespace NetworkError = network::NetworkError;

// The game has them as texts, the wire as numbers.
struct ErrorCode {
  ErrorCode(const char* text) : number(std::atoi(text)) {}
  ErrorCode(int value) : number(value) {}
  int number;
};

}  // namespace server
