#pragma once

#include <string>

#include "server/game_server.h"

namespace server {

// What a fault leaves of an answer's body.
void Spoil(const Fault& fault, bool isJson, std::string& body);

}  // namespace server
