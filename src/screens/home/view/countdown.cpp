#include "screens/home/view/countdown.h"

#include <algorithm>

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "framework/clock/time_manager.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/text_tag.h"
#include "ui/text/time_left.h"

namespace screens {

void Countdown::Set(std::int64_t end, std::int64_t span) {
  end_ = end;
  span_ = span;
  now_ = -1;
  OnUpdate();
}

void Countdown::OnUpdate() {
  const std::int64_t now = framework::TimeManager::instance()->GetUnixTime();
  if (std::exchange(now_, now) == now) return;
  remaining_ = span_ > 0 ? std::max<std::int64_t>(end_ - now, 0) : 0;
  Show();
}

void Countdown::Show() {
  const float left = remaining_ < span_ ? float(remaining_) / float(span_) : span_ > 0 ? 1 : 0;
  if (m_ImageTime) m_ImageTime->SetFillAmount(m_RunsOut ? left : 1 - left);
  std::string words;
  if (remaining_ > 0) {
    const auto [unit, count] = ui::TimeLeftOf(remaining_, ui::TimeLeft::Hours);
    const char* const ids[] = {m_Words.second, m_Words.minute, m_Words.hour};
    words = ui::TextTag::ReplaceValue(ui::ClientText(ids[unit]), std::to_string(count));
  }
  if (m_Otherwise) m_Otherwise->SetActive(words.empty());
  if (words != m_TextTime->text()) m_TextTime->SetText(words);
}

}  // namespace screens
