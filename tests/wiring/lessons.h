#pragma once

#include "screens/home/view/home_view.h"
#include "tests/wiring/whole_game.h"

// Puts off the two lessons that a player gets after rising by several ranks. Has to be called in each frame
// until it returns true. The second lesson, about remote painting, has a button for leaving.
inline bool PutOffLessons() {
  WholeGame::Press();
  const auto* home = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  if (home == nullptr) return false;
  const bool isLast = home->m_TutorialMessage->m_RemoteSkipButton->activeInHierarchy();
  home->m_TutorialMessage->OnClickSkip();
  return isLast;
}
