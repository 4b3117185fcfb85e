#include "ui/text/date_words.h"

#include "framework/clock/date_text.h"
#include "ui/text/localize_manager.h"

namespace ui {

std::string DateWords(const char* patternId, std::int64_t unixTime) {
  const engine::Ref<LocalizeManager> texts(LocalizeManager::instance());
  return framework::DateText(framework::TimeManager::UnixTimeToDate(unixTime),
                             texts->GetClientText(patternId));
}

}  // namespace ui
