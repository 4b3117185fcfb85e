#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/canvas/names.h"
#include "state/game/game_work.h"
#include "ui/tweens/tween_animation.h"

namespace screens {

// The main menu: a bar with a button for each of the other screens. It fades in beside the button that opens
// it. Screens that the player's rank hasn't unlocked yet are left out.
class MainMenu : public engine::Component {
 public:
  explicit MainMenu(const state::GameWork& work) : work_(work) {}

  std::function<void(const std::string& screen)> onClickScreen;
  std::function<void()> onClickSwitch;

  // -- Parts of the template
  struct Entry {
    engine::Ref<engine::Object> button;
    const char* screen;
    engine::Ref<engine::Text> badge;   // null: the screen has nothing to count
    engine::Ref<engine::Object> news;  // mark for news; null if the screen never has any
  };
  std::vector<Entry> m_Entries;
  engine::Wired<engine::Object> m_Bar{"m_Bar"}, m_OpenedImage{"m_OpenedImage"},
      m_ClosedImage{"m_ClosedImage"};
  engine::Wired<ui::TweenAnimation> m_Transition{"m_Transition"};

  void SetOpen(bool isOpen, bool plays);
  bool isOpened() const { return opened_; }
  void UpdateItems();  // call this after the rank has unlocked something

  void OnUpdate() override;

 private:
  const state::GameWork& work_;
  bool opened_ = false;
};

MainMenu& AddMainMenu(engine::Object& group, const state::GameWork& work);

}  // namespace screens
