#include "field/entities/works/spot_text.h"

#include <fmt/format.h>

#include "framework/clock/date_text.h"
#include "framework/text/numbers.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/date_words.h"
#include "ui/text/text_tag.h"

namespace field {

using framework::GroupDigits;

namespace {

std::string Fill(const char* textId, const std::string& first, const ui::TextTag::Value& second = {}) {
  return ui::TextTag::ReplaceValue(ui::ClientText(textId), first, second);
}
std::string TimeOfDay(int minute) { return fmt::format("{}:{:02}", minute / 60, minute % 60); }
// Returns the day in Japan, like the hours beside it.
std::string Day(std::int64_t time) {
  return framework::DateText(framework::TimeManager::UnixTimeToDate(time / 1000), ui::ClientText("DATE_DAY"));
}

}  // namespace

std::string DistanceText(double metres) {
  constexpr double kFar = 100'000;  // metres; longer distances are shown without decimals
  if (metres < 1000) return Fill("SPOT_DISTANCE_M", GroupDigits(metres));
  return Fill("SPOT_DISTANCE_KM", GroupDigits(metres / 1000, metres < kFar ? 2 : 0));
}

std::string HoursText(const SpotWork& spot) {
  const bool hasHours = spot.availableTimeStartTime >= 0 && spot.availableTimeEndTime >= 0;
  const char* words = ui::WhenDaysBegin().empty() ? "SPOT_HOURS" : "SPOT_HOURS_IN_JAPAN";
  const std::string end = TimeOfDay(spot.availableTimeEndTime);
  const bool overMidnight = spot.availableTimeEndTime < spot.availableTimeStartTime;
  const std::string hours = hasHours ? Fill(words, TimeOfDay(spot.availableTimeStartTime),
                                            overMidnight ? Fill("SPOT_HOURS_NEXT_DAY", end) : end)
                                     : ui::ClientText("SPOT_ALWAYS_OPEN");
  if (spot.spotState == SpotState::Before && spot.availablePeriodStartTime >= 0)
    return Fill("SPOT_HOURS_FROM", hours, Day(spot.availablePeriodStartTime));
  if (spot.availablePeriodEndTime < 0) return hours;
  return Fill("SPOT_HOURS_UNTIL", hours, Day(spot.availablePeriodEndTime));
}

}  // namespace field
