#include "screens/spots/spot_words.h"

#include <algorithm>
#include <cmath>

#include "field/entities/works/spot_text.h"
#include "framework/clock/date_text.h"
#include "framework/text/numbers.h"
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
      ReplaceValue(ClientText("SPOT_CHECKIN_COUNT_VALUE"), framework::GroupDigits(spot.checkinCount));
  return ReplaceValue(ClientText("SPOT_VISITS"),
                      ui::DateWords("SPOT_DATE_FORMAT", spot.firstCheckinTime / 1000), count);
}

std::string ClosedText() {
  const std::int64_t now = framework::TimeManager::instance()->GetUnixTime();
  const framework::DateTime there = framework::TimeManager::UnixTimeToDate(now);
  return framework::OnPlayersClock(now) == there
             ? ClientText("SPOT_STATE_CLOSED")
             : ReplaceValue(ClientText("SPOT_STATE_CLOSED_IN_JAPAN"),
                            framework::DateText(there, ClientText("NOTE_TIME")));
}

std::string StateText(const SpotWork& spot, const SpotWork::Player& player) {
  if (spot.spotState != SpotState::Active) return ClosedText();
  if (spot.spotCheckinState == SpotCheckinState::DisableByTime) return ui::WordsOfToday("SPOT_STATE_TODAY");
  if (spot.isInsideDistance) return ClientText("SPOT_STATE_READY");
  const auto distance = spot.GetDistance(player);
  if (!distance) return ClientText("SPOT_STATE_NOWHERE");
  const double left = std::max(1., std::ceil(*distance - spot.circleRadius - player->radius));
  return ReplaceValue(ClientText("SPOT_STATE_FAR"), field::DistanceText(left));
}

}  // namespace screens
