#include "state/game/session/tutorial.h"

#include "save/player_save.h"
#include "save/progress.h"

namespace state {

bool Tutorial::Request(TutorialKind kind) {
  const bool begins = m_Session.save.progress.RequestTutorial(static_cast<std::int32_t>(kind));
  const auto saved = static_cast<TutorialKind>(m_Session.save.progress.tutorialKind());
  if (!begins && saved == m_Kind) return false;
  m_Kind = saved;
  return true;
}

void Tutorial::End() {
  m_Session.save.progress.EndTutorial();
  m_Kind = TutorialKind::None;
}

}  // namespace state
