#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/canvas/names.h"
#include "state/game/game_work.h"
#include "ui/tweens/tween_animation.h"

namespace screens {

// The way to all other screens: a bar that slides out of its button. What the player's rank hasn't opened yet
// isn't there.
class MainMenu : public engine::Component {
 public:
  explicit MainMenu(const state::GameWork& work) : work_(work) {}

  std::function<void(const std::string& screen)> onClickScreen;
  std::function<void()> onClickSwitch;

  // -- Parts of the template
  struct Entry {
    engine::Ref<engine::Object> button;
    const char* screen;
    engine::Ref<engine::Text> badge;   // none: nothing ever waits there
    engine::Ref<engine::Object> news;  // a mark; none likewise
  };
  std::vector<Entry> m_Entries;
  engine::Wired<engine::Object> m_Bar{"m_Bar"}, m_OpenedImage{"m_OpenedImage"},
      m_ClosedImage{"m_ClosedImage"};
  engine::Wired<ui::TweenAnimation> m_Transition{"m_Transition"};

  void SetOpen(bool isOpen, bool plays);
  bool isOpened() const { return opened_; }
  void UpdateItems();  // after the rank has opened something

  void OnUpdate() override;

 private:
  const state::GameWork& work_;
  bool opened_ = false;
};

MainMenu& AddMainMenu(engine::Object& group, const state::GameWork& work);

}  // namespace screens
