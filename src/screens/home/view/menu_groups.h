#pragma once

#include <array>
#include <cstdint>

#include "screens/destinations/home.h"
#include "state/game/game_work.h"
#include "ui/tweens/tween_animation.h"

namespace screens {

// The controls over the map come and go in groups.
enum class MenuGroup {
  PlayerRank,
  PresentBox,
  WalkingPoints,
  RangePaint,
  CircleExpansion,
  Note,
  Flag,
  Background,
  RootMenu,
  MapMenu,
  RemoteMode,
  StampRally,
  NoteMenu,
  TutorialMessage,
  Count
};

// Some of the groups, a bit each.
using MenuSet = std::uint32_t;
template <class... Groups>
constexpr MenuSet MenuSetOf(Groups... groups) {
  return (0u | ... | (1u << static_cast<int>(groups)));
}

// What a mode of the map shows. Near the ground there is more to do than from afar.
MenuSet MenuSetOfMode(FieldMode mode, bool isRootMenuOpen, bool isZoomedIn);

// Lets the groups fade in and out. The aids of the map wait until the player's rank has opened them.
class MenuGroups : public engine::Component {
 public:
  explicit MenuGroups(const state::GameWork& game) : game_(game) {}

  std::array<engine::Ref<ui::TweenAnimation>, static_cast<int>(MenuGroup::Count)> m_Tweeners;

  void Show(MenuSet wanted);
  void Restore() { Show(wanted_); }  // after the rank has opened something
  void Skip();                       // those that come are there
  void SetUsable(MenuSet groups, bool isUsable);
  bool IsMoving() const;

 private:
  const state::GameWork& game_;
  MenuSet wanted_ = 0, shown_ = 0;
};

}  // namespace screens
