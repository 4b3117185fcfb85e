#pragma once

#include <optional>

#include "engine/geo/geo_point.h"
#include "masterdata/tables/texts.h"
#include "state/game/session/session_context.h"

namespace state {

using masterdata::TutorialKind;

// The steps of the tutorials, in their order: one for the first walk, the others for painting from afar.
enum class TutorialGuideKind : std::int8_t {
  None,
  Rank0,
  RemoteMode,
  RemoteModeSuccess,
  RemotePaint,
  RemotePainted,
  NormalMode
};

// The tutorial that is running: it tells the player what to do, in windows and in a line over the map.
class Tutorial {
 public:
  explicit Tutorial(SessionContext& session) : session_(session) {}

  TutorialKind kind() const { return kind_; }

  bool Request(TutorialKind kind);  // true if a tutorial begins
  void End();

  TutorialGuideKind guide = TutorialGuideKind::None;  // the step that the player has reached
  std::optional<engine::GeoPoint> walkBegin;  // where the player was when the tutorial asked for a walk

 private:
  SessionContext& session_;
  TutorialKind kind_ = TutorialKind::None;
};

}  // namespace state
