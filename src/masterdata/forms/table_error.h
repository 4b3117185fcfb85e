#pragma once

#include <stdexcept>

namespace masterdata {

// Thrown when a table can't be read: its bytes are damaged, or its rows break a rule of the table.
struct TableError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

}  // namespace masterdata
