#include "screens/home/view/menu_groups.h"

#include <algorithm>

#include "engine/canvas/canvas_group.h"
#include "state/game/session/game_function.h"

namespace screens {

MenuSet MenuSetOfMode(FieldMode mode, bool isRootMenuOpen, bool isZoomedIn) {
  using enum MenuGroup;
  constexpr MenuSet kAlways = MenuSetOf(RootMenu, MapMenu, TutorialMessage),
                    kPlayer = MenuSetOf(PlayerRank, PresentBox, WalkingPoints, Flag, Background),
                    kNear = MenuSetOf(RangePaint, CircleExpansion, Note);
  switch (mode) {
    case FieldMode::Remote:
      return MenuSetOf(RemoteMode, MapMenu, TutorialMessage, PlayerRank, WalkingPoints, Flag, Background);
    case FieldMode::StampRally:
      return MenuSetOf(StampRally, MapMenu);
    case FieldMode::Note:
      return MenuSetOf(NoteMenu, MapMenu);
    default:
      return kAlways | (isRootMenuOpen ? kPlayer : 0) | (isRootMenuOpen && isZoomedIn ? kNear : 0);
  }
}

void MenuGroups::Show(MenuSet wanted) {
  wanted_ = wanted;
  const bool hasMapMenu = game_.functions().IsActive(state::GameFunction::Type::MapMenu);
  const MenuSet shown = hasMapMenu ? wanted : wanted & ~MenuSetOf(MenuGroup::MapMenu);
  const MenuSet changed = std::exchange(shown_, shown) ^ shown;
  for (std::size_t i = 0; i < m_Tweeners.size(); ++i) {
    if ((changed >> i & 1) != 0) m_Tweeners[i]->Begin((shown >> i & 1) == 0);
  }
}

void MenuGroups::Skip() {
  for (const auto& tween : m_Tweeners) {
    if (tween->isPlaying()) tween->Skip();
  }
}

void MenuGroups::SetUsable(MenuSet groups, bool isUsable) {
  for (std::size_t i = 0; i < m_Tweeners.size(); ++i) {
    if ((groups >> i & 1) != 0) m_Tweeners[i]->object().Get<engine::CanvasGroup>()->SetInteractable(isUsable);
  }
}

bool MenuGroups::IsMoving() const {
  return std::ranges::any_of(m_Tweeners, [](const auto& tween) { return tween->isPlaying(); });
}

}  // namespace screens
