#pragma once

#include <string>

#include "framework/http/client.h"

namespace network::services {

// Passes on the server's answer to a change that was made in an earlier run of the game: see
// Hooks::readLateAnswer.
std::string ReadLateAnswer(framework::Method method, const std::string& path, const std::string& answer);

}  // namespace network::services
