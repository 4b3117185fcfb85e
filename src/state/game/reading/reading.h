#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "masterdata/store/table.h"

namespace masterdata {
class Database;
}

// How the state of the game reads what comes from outside. What can't be used leaves the state as it was, and
// one line in the log, however often it comes.
namespace state {

// The server's time in seconds, and in milliseconds; 0 until a reply has set the clock.
std::int64_t Now();
std::int64_t NowMilliseconds();
std::chrono::local_days DayOf(std::int64_t unixTime);

void WarnOnce(const std::string& line);

// A count that travels as decimal text; none when it is no number.
std::optional<std::int64_t> ReadCount(std::string_view name, std::string_view text);

// The row that a reply or another row names; none when master data doesn't know it.
template <class Row>
masterdata::RowRef<Row> FindRow(const masterdata::Database& tables,
                                masterdata::RowRef<Row> (masterdata::Database::*find)(int) const,
                                std::string_view name, int id) {
  auto row = (tables.*find)(id);
  if (row == nullptr) WarnOnce(std::string(name) + " " + std::to_string(id) + " is not in the master data");
  return row;
}

// A text of the master data in the player's language; empty for id 0.
std::string ServerText(int textId);

}  // namespace state
