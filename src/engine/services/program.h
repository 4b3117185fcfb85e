#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// Starts another program with exactly these arguments, without a shell. Returns false if it can't be started.
// If it fails later, even after a long time, `onFailure` is called on another thread.
bool StartProgram(const std::vector<std::string>& arguments, std::function<void()> onFailure);

}  // namespace engine
