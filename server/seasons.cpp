// Events come back every year. The tables name their first time; a period that is over stands for the same
// days of the next year.
#include <algorithm>
#include <boost/mp11/algorithm.hpp>
#include <chrono>
#include <tuple>

#include "masterdata/forms/message.h"
#include "server/player.h"
#include "server/tables.h"

namespace server {

namespace {

// The tables with such periods.
using SeasonalRows = boost::mp11::mp_list<rows::AchievementUnlock, rows::EventBanner, rows::HarvestEarning,
                                          rows::Message, rows::OpWalkStoneShopList>;

// From when to when a row holds; 0 leaves that side open.
template <class Row>
auto PeriodOf(Row& row) {
  if constexpr (requires { row.saleStart; }) {
    return std::tie(row.saleStart, row.saleEnd);
  } else if constexpr (requires { row.startTime; }) {
    return std::tie(row.startTime, row.endTime);
  } else {
    return std::tie(row.start, row.end);
  }
}

// Whoever reached a goal in time has some weeks to take its reward.
template <class Row>
constexpr int64_t kAfterwards = std::is_same_v<Row, rows::AchievementUnlock> ? 28 * kDay : 0;

// When the last period turned; 0 while there was none.
template <class Row>
int64_t Turn(std::vector<Row>& rows, int64_t now) {
  constexpr int kIdsOfAYear = 1000;
  int64_t latest = 0;
  for (Row& row : rows) {
    auto [start, end] = PeriodOf(row);
    if (start == 0 || end == 0) continue;
    int years = 0;
    const auto turn = [&, &end = end](int after) { return YearsLater(end, after) + kAfterwards<Row>; };
    while (turn(years) < now) ++years;
    while (turn(years - 1) >= now) --years;  // the clock was ahead
    if (years > 0) latest = std::max(latest, turn(years - 1));
    start = int32_t(YearsLater(start, years));
    end = int32_t(YearsLater(end, years));
    if constexpr (std::is_same_v<Row, rows::Message>) row.id += years * kIdsOfAYear;  // is read only once
  }
  return latest;
}

}  // namespace

int64_t YearsLater(int64_t time, int years) {
  using namespace std::chrono;
  const year_month_day day(sys_days(days(DayOf(time))));
  return sys_days(day + std::chrono::years(years)).time_since_epoch().count() * kDay - kJapan +
         (time + kJapan) % kDay;
}

void Tables::TurnTo(int64_t now) {
  Turn(achievements, now);
  Turn(harvests, now);
  Turn(stones, now);
}

std::string Tables::File(const std::string& name, int64_t now) const {
  std::string file = Read(name);
  boost::mp11::mp_for_each<SeasonalRows>([&]<class Row>(Row) {
    if (name != rows::TableName<Row>()) return;
    auto rows = rows::ReadMessage<Row>(file);
    Turn(rows, now);
    file = rows::WriteMessage(rows);
  });
  return file;
}

int Tables::Version(int64_t now) const {
  int64_t latest = 1;
  std::error_code error;
  for (const auto& file : std::filesystem::directory_iterator(folder_, error)) {
    const auto written = std::chrono::file_clock::to_sys(file.last_write_time(error));
    latest = std::max<int64_t>(latest,
                               std::chrono::floor<std::chrono::seconds>(written).time_since_epoch().count());
  }
  boost::mp11::mp_for_each<SeasonalRows>([&]<class Row>(Row) {
    auto rows = rows::ReadMessage<Row>(Read(rows::TableName<Row>()));
    latest = std::max(latest, Turn(rows, now));
  });
  return int(latest);
}

}  // namespace server
