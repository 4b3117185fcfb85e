#include "ui/text/date_words.h"

#include <ctime>

#include "framework/clock/date_text.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace ui {

std::string DateWords(const char* patternId, std::int64_t unixTime) {
  const engine::Ref<LocalizeManager> texts(LocalizeManager::instance());
  return framework::DateText(framework::OnPlayersClock(unixTime), texts->GetClientText(patternId));
}

std::string WhenDaysBegin() {
  using framework::TimeManager;
  const auto today = std::chrono::floor<std::chrono::days>(TimeManager::UnixTimeToDate(std::time(nullptr)));
  const std::int64_t begin = TimeManager::DateToUnixTime(today);
  if (framework::OnPlayersClock(begin) == today) return "";
  return TextTag::ReplaceValue(LocalizeManager::instance()->GetClientText("DATE_DAY_BEGINS"),
                               DateWords("NOTE_TIME", begin));
}

std::string WordsOfToday(const char* textId) {
  const std::string text = LocalizeManager::instance()->GetClientText(textId), begin = WhenDaysBegin();
  return begin.empty() ? text : text + " · " + begin;
}

}  // namespace ui
