#pragma once

#include <string>

#include "server/game_server.h"

namespace server {

// Applies a fault to the body of an answer.
void Spoil(const Fault& fault, bool isJson, std::string& body);

}  // namespace server
