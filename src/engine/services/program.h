#pragma once

#include <string>
#include <vector>

namespace engine {

// Runs another program with exactly these arguments; no shell reads them. False when it can't be started.
bool StartProgram(const std::vector<std::string>& arguments);

}  // namespace engine
