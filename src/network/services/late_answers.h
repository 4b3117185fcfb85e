#pragma once

#include <string>

#include "framework/http/client.h"

namespace network::services {

// Tells the game of what a change has brought that an earlier run had asked for: see Hooks::readLateAnswer.
std::string ReadLateAnswer(framework::Method method, const std::string& path, const std::string& answer);

}  // namespace network::services
