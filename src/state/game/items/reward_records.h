#pragma once

#include <fmt/chrono.h>

#include <cstdint>
#include <string>

#include "framework/clock/time_manager.h"
#include "masterdata/tables/system.h"

// Small records that single views show.
namespace state {

struct BlockBonusRewardWork {
  std::int32_t qmp = 0, gold = 0;
};

struct RegularBonusHistoryWork {
  RegularBonusHistoryWork(std::int32_t qmp, std::int32_t gold, std::int32_t lvExp, std::int64_t unixTime)
      : qmp(qmp), gold(gold), lvExp(lvExp) {
    const auto time = framework::TimeManager::UnixTimeToDate(unixTime).time_since_epoch();
    date = fmt::format("{:%Y/%m/%d}", fmt::gmtime(time.count()));
  }
  std::int32_t qmp, gold, lvExp;
  std::string date;
};

// A line of the credits: the first text of its row that is there, in the size of its column.
struct CreditWork {
  explicit CreditWork(const masterdata::CreditDataJp& row) {
    using Row = masterdata::CreditDataJp;
    static constexpr struct {
      std::string Row::*text;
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
