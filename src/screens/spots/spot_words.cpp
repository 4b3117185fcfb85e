#include "screens/spots/spot_words.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <ctime>

#include "field/entities/works/spot_text.h"
#include "framework/clock/time_manager.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/date_words.h"
#include "ui/text/text_tag.h"

namespace screens {

using field::SpotCheckinState;
using field::SpotState;
using field::SpotWork;
using ui::ClientText;
using ui::TextTag::ReplaceValue;

std::string VisitsText(const SpotWork& spot) {
  if (spot.firstCheckinTime < 0) return ClientText("SPOT_NO_CHECKIN_COUNT");
  const std::string count =
      ReplaceValue(ClientText("SPOT_CHECKIN_COUNT_VALUE"), std::to_string(spot.checkinCount));
  return ReplaceValue(ClientText("SPOT_VISITS"),
                      ui::DateWords("SPOT_DATE_FORMAT", spot.firstCheckinTime / 1000), count);
}

std::string ClosedText() {
  const std::time_t now = framework::TimeManager::instance()->GetUnixTime();
  std::tm here{};
  localtime_r(&now, &here);
  const std::string there = ui::DateWords("NOTE_TIME", now);
  return fmt::format("{}:{:02}", here.tm_hour, here.tm_min) == there
             ? ClientText("SPOT_STATE_CLOSED")
             : ReplaceValue(ClientText("SPOT_STATE_CLOSED_IN_JAPAN"), there);
}

std::string StateText(const SpotWork& spot, const SpotWork::Player& player) {
  if (spot.spotState != SpotState::Active) return ClosedText();
  if (spot.spotCheckinState == SpotCheckinState::DisableByTime) return ClientText("SPOT_STATE_TODAY");
  if (spot.isInsideDistance) return ClientText("SPOT_STATE_READY");
  const auto distance = spot.GetDistance(player);
  if (!distance) return ClientText("SPOT_STATE_NOWHERE");
  const double left = std::max(1., std::ceil(*distance - spot.circleRadius - player->radius));
  return ReplaceValue(ClientText("SPOT_STATE_FAR"), field::DistanceText(left));
}

}  // namespace screens
