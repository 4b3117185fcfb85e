#pragma once

#include <optional>

#include "engine/geo/geo_point.h"
#include "masterdata/tables/texts.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/session_context.h"

namespace state {

using masterdata::TutorialKind;

// The tutorial that runs, and the guide that it shows.
class Tutorial {
 public:
  Tutorial(SessionContext& session, AnnounceManager& announces)
      : m_Session(session), m_Announces(announces) {}

  TutorialKind kind() const { return m_Kind; }
  TutorialGuideKind guideKind() const { return m_GuideKind; }
  void EnqueueGuideAnnounce(TutorialGuideKind kind);

  bool Request(TutorialKind kind);  // true when one begins
  void End();

  std::optional<engine::GeoPoint> walkBegin;  // where the player was first asked to walk

 private:
  SessionContext& m_Session;
  AnnounceManager& m_Announces;
  TutorialKind m_Kind = TutorialKind::None;
  TutorialGuideKind m_GuideKind = TutorialGuideKind::None;
};

}  // namespace state
