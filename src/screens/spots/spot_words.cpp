#include "screens/spots/spot_words.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "framework/clock/date_text.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/text_tag.h"

namespace screens {

using field::SpotCheckinState;
using field::SpotState;
using field::SpotWork;
using framework::TimeManager;
using ui::ClientText;
using ui::TextTag::ReplaceValue;

namespace {

std::string TimeOfDay(int minute) { return fmt::format("{}:{:02}", minute / 60, minute % 60); }

std::string DateOf(std::int64_t milliseconds) {
  const auto day = std::chrono::floor<std::chrono::days>(TimeManager::UnixTimeToDate(milliseconds / 1000));
  const std::chrono::year_month_day date(day);
  return ReplaceValue(ClientText("SPOT_DATE_FORMAT"), std::to_string(static_cast<int>(date.year())),
                      std::to_string(static_cast<unsigned>(date.month())),
                      std::to_string(static_cast<unsigned>(date.day())));
}

}  // namespace

std::string DistanceText(double metres) {
  return metres < 1000 ? fmt::format("{:.0f}m", metres) : fmt::format("{:.2f}km", metres / 1000);
}

std::string HoursText(const SpotWork& spot) {
  const bool hasHours = spot.availableTimeStartTime >= 0 && spot.availableTimeEndTime >= 0;
  std::string text = !hasHours
                         ? ClientText("SPOT_ALWAYS_OPEN")
                         : ReplaceValue(ClientText("SPOT_HOURS"), TimeOfDay(spot.availableTimeStartTime),
                                        TimeOfDay(spot.availableTimeEndTime));
  if (spot.availablePeriodEndTime < 0) return text;
  const auto end = TimeManager::UnixTimeToDate(spot.availablePeriodEndTime / 1000);
  return ReplaceValue(ClientText("SPOT_HOURS_UNTIL"), text, framework::DateText(end, "M/d"));
}

std::string VisitsText(const SpotWork& spot) {
  if (spot.firstCheckinTime < 0) return ClientText("SPOT_NO_CHECKIN_COUNT");
  const std::string count =
      ReplaceValue(ClientText("SPOT_CHECKIN_COUNT_VALUE"), std::to_string(spot.checkinCount));
  return ReplaceValue(ClientText("SPOT_VISITS"), DateOf(spot.firstCheckinTime), count);
}

std::string StateText(const SpotWork& spot, const SpotWork::Player& player) {
  if (spot.spotState != SpotState::Active) return ClientText("SPOT_STATE_CLOSED");
  if (spot.spotCheckinState == SpotCheckinState::DisableByTime) return ClientText("SPOT_STATE_TODAY");
  if (spot.isInsideDistance) return ClientText("SPOT_STATE_READY");
  const auto distance = spot.GetDistance(player);
  if (!distance) return ClientText("SPOT_STATE_NOWHERE");
  const double left = std::max(1., std::ceil(*distance - spot.circleRadius - player->radius));
  return ReplaceValue(ClientText("SPOT_STATE_FAR"), DistanceText(left));
}

}  // namespace screens
