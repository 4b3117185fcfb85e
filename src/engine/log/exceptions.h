#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// Logs an exception after which the game goes on. One that keeps coming is logged again only after 10, 100,
// 1000 … times. Any thread may call this.
void LogException(std::string_view where, const std::exception& exception);
// Sets who else gets each line that LogException logs, on the thread that calls it. Null: nobody.
void ReportExceptionsTo(std::function<void(const std::string& line)> listener);
// Counts from 0 again, so that the next exception of each kind is logged.
void ForgetExceptions();

// Runs an action and logs its exception under `what`, so that the game goes on. Returns false if it threw.
bool Try(std::string_view what, const std::function<void()>& action);

}  // namespace engine
