#pragma once

#include <string>
#include <vector>

namespace engine {

// Runs another program with exactly these arguments; no shell reads them. False when it can't be started.
bool StartProgram(const std::vector<std::string>& arguments);

// The same, and waits for what it prints. `accepted` is whether it ended with 0.
struct ProgramResult {
  bool accepted = false;
  std::string output;
};
ProgramResult RunProgram(const std::vector<std::string>& arguments);

}  // namespace engine
