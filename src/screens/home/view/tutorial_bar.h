#pragma once

#include <functional>

#include "engine/canvas/names.h"
#include "engine/scene/component.h"
#include "masterdata/tables/texts.h"
#include "state/game/game_work.h"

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
  void OnClickSkip() { Close(); }

  void Show(masterdata::TutorialKind kind, std::function<void()> onClosed);

  // Whether there is no block near the player, as at sea. The first tutorial then leads the player to one.
  static bool IsAtSea(const field::Map& map);

  void OnUpdate() override;

 private:
  void PlaceBelowStatus();
  void ShowMessage();
  bool IsDone() const;
  bool HasWalked() const;
  void Close();

  const field::Map& map_;
  const state::GameWork& work_;
  masterdata::TutorialKind kind_ = masterdata::TutorialKind::None;  // None while the bar is closed
  bool isAtSea_ = false;
  std::function<void()> onClosed_;
};

}  // namespace screens
