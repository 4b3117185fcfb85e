#include "screens/rallies/rally_words.h"

#include "ui/dialogs/client_text.h"
#include "ui/text/text_tag.h"

namespace screens {

using ui::ClientText;
using ui::TextTag::ReplaceValue;

// Highlights the number of visited spots until the rally is complete.
std::string CountText(const StampRallyWork& rally) {
  std::string done = std::to_string(rally.checkinedSpotCount);
  if (!rally.isComplete()) done = "<color=#B34615>" + done + "</color>";
  return ReplaceValue(ClientText("STAMP_RALLY_SPOT_CHECKIN_INFO"), done,
                      std::to_string(rally.requiredSpotCount));
}

Progress ProgressOf(const StampRallyWork& rally) {
  const std::string period = rally.GetPeriodText();
  return {.icon = ui::theme::Icon::Stamp,
          .title = rally.name,
          .detail = rally.description,
          .count = period.empty()
                       ? CountText(rally)
                       : ReplaceValue(ClientText("ACHIEVEMENT_WITH_PERIOD"), CountText(rally), period),
          .rate = rally.progress(),
          .isDone = rally.isComplete(),
          .isOver = rally.isExpired()};
}

std::string SortText(const char* orderTextId) {
  return ReplaceValue(ClientText("STAMPRALLY_SORT"), ClientText(orderTextId));
}

}  // namespace screens
