#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// Runs another program with exactly these arguments; no shell reads them. False when it can't be started.
// Where it ends badly, `onFailure` is called on another thread, also long after.
bool StartProgram(const std::vector<std::string>& arguments, std::function<void()> onFailure);

}  // namespace engine
