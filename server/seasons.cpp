// Repeats events every year. The tables contain the first period of an event; when it is over, it moves to
// the same days of the next year.
#include <algorithm>
#include <boost/mp11/algorithm.hpp>
#include <chrono>
#include <tuple>

#include "masterdata/forms/message.h"
#include "server/player.h"
#include "server/tables.h"

namespace server {

namespace {

// The tables whose rows have a period that repeats every year.
using SeasonalRows = boost::mp11::mp_list<rows::AchievementUnlock, rows::EventBanner, rows::HarvestEarning,
                                          rows::Message, rows::OpWalkStoneShopList>;

// Returns the start and end of a row's period; 0 means no limit.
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

// Seconds from the end of an event until its row moves to the next year: players have four more weeks to take
// the reward for a goal.
template <class Row>
constexpr int64_t kAfterwards = std::is_same_v<Row, rows::AchievementUnlock> ? 28 * kDay : 0;

// Moves all past periods to their next year. Returns the time of the latest move, or 0.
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
    while (turn(years - 1) >= now) --years;  // if the clock was ahead earlier, returns to the current year
    if (years > 0) latest = std::max(latest, turn(years - 1));
    start = int32_t(YearsLater(start, years));
    end = int32_t(YearsLater(end, years));
    // With a new id, the message is unread again each year.
    if constexpr (std::is_same_v<Row, rows::Message>) row.id += years * kIdsOfAYear;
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
