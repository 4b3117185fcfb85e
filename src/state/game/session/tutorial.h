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
  explicit Tutorial(SessionContext& session) : session_(session) {}

  TutorialKind kind() const { return kind_; }

  bool Request(TutorialKind kind);  // true when one begins
  void End();

  std::optional<engine::GeoPoint> walkBegin;  // where the player was first asked to walk

 private:
  SessionContext& session_;
  TutorialKind kind_ = TutorialKind::None;
};

}  // namespace state
