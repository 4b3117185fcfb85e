#pragma once

#include <array>
#include <cstdint>

#include "screens/destinations/home.h"
#include "state/game/game_work.h"
#include "ui/tweens/tween_animation.h"

namespace screens {

// The groups in which the controls over the map appear and disappear.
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

// A set of groups, with one bit for each.
using MenuSet = std::uint32_t;
template <class... Groups>
constexpr MenuSet MenuSetOf(Groups... groups) {
  return (0u | ... | (1u << static_cast<int>(groups)));
}

// Returns the groups that a mode of the map shows. Some of them are only useful close to the ground.
MenuSet MenuSetOfMode(FieldMode mode, bool isRootMenuOpen, bool isZoomedIn);

// Fades the groups in and out. The buttons that move the map stay hidden until the player's rank has unlocked
// them.
class MenuGroups : public engine::Component {
 public:
  explicit MenuGroups(const state::GameWork& game) : game_(game) {}

  std::array<engine::Ref<ui::TweenAnimation>, static_cast<int>(MenuGroup::Count)> m_Tweeners;

  void Show(MenuSet wanted);
  void Restore() { Show(wanted_); }  // call this after the rank has unlocked something
  void Skip();                       // ends all fades immediately
  void SetUsable(MenuSet groups, bool isUsable);
  bool IsMoving() const;

 private:
  const state::GameWork& game_;
  MenuSet wanted_ = 0, shown_ = 0;
};

}  // namespace screens
