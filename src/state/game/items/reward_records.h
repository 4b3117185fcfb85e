#pragma once

#include <string>

#include "masterdata/tables/system.h"

namespace state {

// A line of the credits. A row of the table has a column for each font size, and only the first text that
// isn't empty is shown.
struct CreditWork {
  explicit CreditWork(const masterdata::CreditDataJp& row) {
    using Row = masterdata::CreditDataJp;
    static constexpr struct {
      std::string Row::* text;
      int size;
    } kColumns[] = {{&Row::text1, 26}, {&Row::text2, 22}, {&Row::text3, 20}, {&Row::text4, 16},
                    {&Row::text5, 16}, {&Row::text6, 16}, {&Row::text7, 16}, {&Row::text8, 16}};
    for (const auto& column : kColumns) {
      if ((row.*column.text).empty()) continue;
      text = row.*column.text;
      fontSize = column.size;
      return;
    }
  }
  std::string text;
  int fontSize = 0;
};

}  // namespace state
