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
  m_End = end;
  m_Span = span;
  m_Now = -1;
  OnUpdate();
}

void Countdown::OnUpdate() {
  const std::int64_t now = framework::TimeManager::instance()->GetUnixTime();
  if (std::exchange(m_Now, now) == now) return;
  m_Remaining = m_Span > 0 ? std::max<std::int64_t>(m_End - now, 0) : 0;
  Show();
}

void Countdown::Show() {
  const float left = m_Remaining < m_Span ? float(m_Remaining) / float(m_Span) : m_Span > 0 ? 1 : 0;
  if (m_ImageTime) m_ImageTime->SetFillAmount(m_RunsOut ? left : 1 - left);
  std::string words;
  if (m_Remaining > 0) {
    const auto [unit, count] = ui::TimeLeftOf(m_Remaining, ui::TimeLeft::Hours);
    const char* const ids[] = {m_Words.second, m_Words.minute, m_Words.hour};
    words = ui::TextTag::ReplaceValue(ui::ClientText(ids[unit]), std::to_string(count));
  }
  if (m_Otherwise) m_Otherwise->SetActive(words.empty());
  if (words != m_TextTime->text()) m_TextTime->SetText(words);
}

}  // namespace screens
