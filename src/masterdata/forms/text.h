#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <string>
#include <string_view>
#include <vector>

#include "masterdata/forms/table_error.h"
#include "masterdata/tables/fields.h"

// The form in which people edit a table: one line per row, with tabs between the cells. The first line names
// the columns, in any order. Missing columns and empty cells are 0, false or "". Empty lines and lines that
// begin with "#" are comments. In a cell, \n is a line break, \t a tab and \\ a backslash.
namespace masterdata {

// The cells of a text table, with their line numbers.
struct TextTable {
  struct Line {
    int number;
    std::vector<std::string> cells;
  };
  explicit TextTable(std::string_view text);

  int head = 0;  // number of the line that names the columns
  std::vector<std::string> columns;
  std::vector<Line> lines;  // a line that ends early has fewer cells
};

template <class Value>
void ParseCell(const std::string& cell, Value& value) {
  if constexpr (std::is_same_v<Value, std::string>) {
    value = cell;
  } else if constexpr (std::is_same_v<Value, bool>) {
    if (cell != "0" && cell != "1") throw TableError("\"" + cell + "\" is neither 0 nor 1");
    value = cell == "1";
  } else {
    const char* end = cell.data() + cell.size();
    const auto [stop, error] = std::from_chars(cell.data(), end, value);
    if (error != std::errc() || stop != end) throw TableError("\"" + cell + "\" is no number of this column");
  }
}

// Throws TableError if a column that is read by the game or its server is missing, or if a line has too few
// cells, because its cells may then be in the wrong columns.
template <class Row>
void RequireWhole(const TextTable& table) {
  for (const std::string& column : ReadColumns<Row>()) {
    if (std::ranges::find(table.columns, column) == table.columns.end())
      throw TableError(fmt::format("line {}: the column {} is missing", table.head, column));
  }
  for (const auto& [number, cells] : table.lines) {
    if (cells.size() < table.columns.size())
      throw TableError(
          fmt::format("line {}: {} cells for {} columns", number, cells.size(), table.columns.size()));
  }
}

template <class Row>
std::vector<Row> ReadText(const TextTable& table) {
  const Row sample;
  for (const std::string& column : table.columns) {
    bool known = false;
    ForEachField(sample, [&](const char* name, const auto&) { known |= column == name; });
    if (!known)
      throw TableError(fmt::format("line {}: {} has no column {}", table.head, ClassName<Row>(), column));
  }
  std::vector<Row> rows;
  for (const TextTable::Line& line : table.lines) {
    Row& row = rows.emplace_back();
    ForEachField(row, [&](const char* name, auto& value) {
      const auto column =
          static_cast<std::size_t>(std::ranges::find(table.columns, name) - table.columns.begin());
      if (column >= line.cells.size() || line.cells[column].empty()) return;
      try {
        ParseCell(line.cells[column], value);
      } catch (const TableError& error) {
        throw TableError(fmt::format("line {}, {}: {}", line.number, name, error.what()));
      }
    });
  }
  return rows;
}
template <class Row>
std::vector<Row> ReadText(std::string_view text) {
  return ReadText<Row>(TextTable(text));
}

}  // namespace masterdata
