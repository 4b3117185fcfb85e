#pragma once

#include <optional>

#include "engine/geo/geo_point.h"
#include "masterdata/tables/texts.h"
#include "state/game/session/session_context.h"

namespace state {

using masterdata::TutorialKind;

// The tutorial that is running: a line over the map that tells the player what to do.
class Tutorial {
 public:
  explicit Tutorial(SessionContext& session) : session_(session) {}

  TutorialKind kind() const { return kind_; }

  bool Request(TutorialKind kind);  // true if a tutorial begins
  void End();

  std::optional<engine::GeoPoint> walkBegin;  // where the player was when the tutorial asked for a walk

 private:
  SessionContext& session_;
  TutorialKind kind_ = TutorialKind::None;
};

}  // namespace state
