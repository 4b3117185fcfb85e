#include "masterdata/forms/text.h"

#include "framework/text/split.h"

namespace masterdata {

using framework::Split;

namespace {

std::string Unescape(std::string_view cell) {
  std::string text;
  for (std::size_t i = 0; i < cell.size(); ++i) {
    if (cell[i] != '\\') {
      text += cell[i];
      continue;
    }
    const char escaped = ++i < cell.size() ? cell[i] : '\0';
    switch (escaped) {
      case 'n':
        text += '\n';
        break;
      case 't':
        text += '\t';
        break;
      case '\\':
        text += '\\';
        break;
      default:
        throw TableError("a backslash stands before something else than n, t or a backslash");
    }
  }
  return text;
}

}  // namespace

TextTable::TextTable(std::string_view text) {
  int number = 0;
  for (const std::string_view line : Split(text, '\n')) {
    ++number;
    if (line.empty() || line[0] == '#') continue;
    std::vector<std::string> cells;
    try {
      for (const std::string_view cell : Split(line, '\t')) cells.push_back(Unescape(cell));
    } catch (const TableError& error) {
      throw TableError(fmt::format("line {}: {}", number, error.what()));
    }
    if (columns.empty()) {
      head = number;
      columns = std::move(cells);
    } else if (cells.size() > columns.size()) {
      throw TableError(fmt::format("line {}: {} cells for {} columns", number, cells.size(), columns.size()));
    } else {
      lines.push_back({number, std::move(cells)});
    }
  }
}

}  // namespace masterdata
