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

// Functions with which the state of the game reads data from outside. Unusable data leaves the state
// unchanged, and is logged only once, however often it arrives.
namespace state {

// Return the server's time in seconds and in milliseconds, or 0 until a reply has set the clock.
std::int64_t Now();
std::int64_t NowMilliseconds();
std::chrono::local_days DayOf(std::int64_t unixTime);

void WarnOnce(const std::string& line);

// Reads a count that was sent as decimal text. Returns nothing if it isn't a number.
std::optional<std::int64_t> ReadCount(std::string_view name, std::string_view text);

// Returns the row to which a reply or another row refers, or null if master data doesn't have it.
template <class Row>
masterdata::RowRef<Row> FindRow(const masterdata::Database& tables,
                                masterdata::RowRef<Row> (masterdata::Database::*find)(int) const,
                                std::string_view name, int id) {
  auto row = (tables.*find)(id);
  if (row == nullptr) WarnOnce(std::string(name) + " " + std::to_string(id) + " is not in the master data");
  return row;
}

// Returns a text of the master data in the player's language; empty for id 0.
std::string ServerText(int textId);

}  // namespace state
