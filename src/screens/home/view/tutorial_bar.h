#pragma once

#include <functional>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "state/game/game_work.h"
#include "state/game/session/tutorial.h"

namespace field {
struct Map;
}

namespace screens {

// Tells the player what to do next, and closes when it is done. The tutorial for remote painting can be
// skipped.
class TutorialBar : public engine::Component {
 public:
  TutorialBar(const field::Map& map, const state::GameWork& work) : map_(map), work_(work) {}

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"};
  engine::Wired<engine::Object> m_Base{"m_Base"}, m_RemoteSkipButton{"m_RemoteSkipButton"};
  void OnClickSkip() { Close(true); }

  using OnClosed = std::function<void(bool isSkipped)>;
  void Show(state::TutorialGuideKind kind, OnClosed onClosed);

  // Whether there is no block near the player, as at sea. The first tutorial then leads the player to one.
  static bool IsAtSea(const field::Map& map);

  void OnUpdate() override;

 private:
  void PlaceBelowStatus();
  void ShowMessage();
  bool IsDone() const;
  bool HasWalked() const;
  void Close(bool isSkipped);

  const field::Map& map_;
  const state::GameWork& work_;
  state::TutorialGuideKind kind_ = state::TutorialGuideKind::None;  // None while the bar is closed
  bool isAtSea_ = false;
  OnClosed onClosed_;
};

}  // namespace screens
