#pragma once

#include "screens/home/view/home_view.h"
#include "tests/wiring/whole_game.h"

// To be asked in each frame until it is true: puts off the two lessons that a player has who rises by several
// ranks. The second one, in painting from afar, can be left with a button.
inline bool PutOffLessons() {
  WholeGame::Press();
  const auto* home = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  if (home == nullptr) return false;
  const bool isLast = home->m_TutorialMessage->m_RemoteSkipButton->activeInHierarchy();
  home->m_TutorialMessage->OnClickSkip();
  return isLast;
}
