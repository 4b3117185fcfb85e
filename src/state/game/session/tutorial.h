#pragma once

#include <optional>

#include "engine/geo/geo_point.h"
#include "masterdata/tables/texts.h"
#include "state/game/session/session_context.h"

namespace state {

using masterdata::TutorialKind;

// The lesson that runs: a line over the map that says what to do.
class Tutorial {
 public:
  explicit Tutorial(SessionContext& session) : m_Session(session) {}

  TutorialKind kind() const { return m_Kind; }

  bool Request(TutorialKind kind);  // true when one begins
  void End();

  std::optional<engine::GeoPoint> walkBegin;  // where the player was first asked to walk

 private:
  SessionContext& m_Session;
  TutorialKind m_Kind = TutorialKind::None;
};

}  // namespace state
