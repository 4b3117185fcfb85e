#include "state/game/session/tutorial.h"

#include "save/player_save.h"
#include "save/progress.h"

namespace state {

bool Tutorial::Request(TutorialKind kind) {
  const bool begins = session_.save.progress.RequestTutorial(static_cast<std::int32_t>(kind));
  const auto saved = static_cast<TutorialKind>(session_.save.progress.tutorialKind());
  if (!begins && saved == kind_) return false;
  kind_ = saved;
  guide = saved == TutorialKind::RemotePaint ? TutorialGuideKind::RemoteMode : TutorialGuideKind::Rank0;
  return true;
}

void Tutorial::End() {
  session_.save.progress.EndTutorial();
  kind_ = TutorialKind::None;
  guide = TutorialGuideKind::None;
}

}  // namespace state
