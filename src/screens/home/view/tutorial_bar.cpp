#include "screens/home/view/tutorial_bar.h"

#include <algorithm>

#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "framework/objects/call.h"
#include "screens/home/view/view_parts.h"
#include "state/game/player_work.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/theme/look.h"

namespace screens {

using engine::RectOf;
using state::TutorialGuideKind;

void TutorialBar::Show(TutorialGuideKind kind, OnClosed onClosed) {
  const bool isPaint = kind == TutorialGuideKind::RemotePaint;
  m_Kind = kind;
  m_OnClosed = std::move(onClosed);
  if (isPaint) field::CityBlockManager::instance()->replies().ResetPaintCount();
  m_RemoteSkipButton->SetActive(isPaint);
  // The first walk is told below the status; whoever paints from afar has no main menu, but its place.
  engine::Rect& place = RectOf(object());
  place.SetPivot({0, isPaint ? 0 : 1});
  isPaint ? place.Place({0, 0}, {kEdge, kEdge}, {kWideRow, 86})
          : place.Place({0, 1}, {kEdge, -84}, {kRow, 108});
  m_TextMessage->rect().Fill(ui::theme::kGap, 0, isPaint ? 76 : ui::theme::kGap, 0);
  ui::ShowMarkedUp(*m_TextMessage,
                   ui::ClientText(isPaint ? "TUTORIAL_REMOTE_PAINT_MESSAGE" : "TUTORIAL_RANK0_MESSAGE"));
  m_Base->SetActive(true);
}

bool TutorialBar::IsDone() const {
  if (m_Kind == TutorialGuideKind::RemotePaint)
    return field::CityBlockManager::instance()->replies().remotePaintCount > 0;
  return m_Kind == TutorialGuideKind::Rank0 && !m_Work.playerWork()->isBeginner();
}

void TutorialBar::OnUpdate() {
  if (m_Kind != TutorialGuideKind::None && IsDone()) Close(false);
}

void TutorialBar::Close(bool isSkipped) {
  if (std::exchange(m_Kind, TutorialGuideKind::None) == TutorialGuideKind::None) return;
  m_Base->SetActive(false);
  framework::Call(std::exchange(m_OnClosed, nullptr), isSkipped);
}

}  // namespace screens
