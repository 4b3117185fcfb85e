#include "field/entities/works/spot_text.h"

#include <fmt/format.h>

#include "ui/text/date_words.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace field {

namespace {

std::string TimeOfDay(int minute) { return fmt::format("{}:{:02}", minute / 60, minute % 60); }

}  // namespace

std::string DistanceText(double metres) {
  return metres < 1000 ? fmt::format("{:.0f}m", metres) : fmt::format("{:.2f}km", metres / 1000);
}

std::string HoursText(const SpotWork& spot) {
  const engine::Ref<ui::LocalizeManager> texts(ui::LocalizeManager::instance());
  const auto fill = [&](const char* textId, const std::string& first, const std::string& second) {
    return ui::TextTag::ReplaceValue(texts->GetClientText(textId), first, second);
  };
  const bool hasHours = spot.availableTimeStartTime >= 0 && spot.availableTimeEndTime >= 0;
  const std::string hours = !hasHours ? texts->GetClientText("SPOT_ALWAYS_OPEN")
                                      : fill("SPOT_HOURS", TimeOfDay(spot.availableTimeStartTime),
                                             TimeOfDay(spot.availableTimeEndTime));
  const auto day = [](std::int64_t time) { return ui::DateWords("DATE_DAY", time / 1000); };
  if (spot.spotState == SpotState::Before && spot.availablePeriodStartTime >= 0)
    return fill("SPOT_HOURS_FROM", hours, day(spot.availablePeriodStartTime));
  if (spot.availablePeriodEndTime < 0) return hours;
  return fill("SPOT_HOURS_UNTIL", hours, day(spot.availablePeriodEndTime));
}

}  // namespace field
