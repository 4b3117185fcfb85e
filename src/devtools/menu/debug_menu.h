#pragma once

#include <vector>

#include "devtools/menu/page.h"
#include "engine/input/event.h"
#include "framework/objects/singleton.h"
#include "ui/widgets/switch.h"

namespace devtools {

// The developers' menu: pages of controls on a sheet that slides in from the left over the running game.
class DebugMenu : public framework::SingletonBehaviour<DebugMenu> {
 public:
  static constexpr auto kKey = static_cast<engine::Key>(SDLK_F1);  // opens and closes the menu

  // -- Parts of the template
  engine::Wired<engine::Rect> m_Sheet{"m_Sheet"};
  engine::Wired<ui::ObjectSwitcher> m_Room{"m_Room"};      // shows one page at a time
  engine::Wired<engine::Text> m_LastWords{"m_LastWords"};  // last line of the log: the result of a button

  // Returns the page with this name. The first call adds it as the last page, with a link on the first page.
  Page& page(const std::string& name);
  const std::vector<engine::Ref<Page>>& pages() const { return pages_; }
  void ShowPage(int index) { m_Room->Set(index); }

  void Open();
  void Close();
  bool isOpen() const { return isOpen_; }
  bool isHidden() const { return shown_ == 0; }  // whether the menu is completely off the screen

  void OnUpdate() override;

 private:
  void OnBackKey();
  void ShowLastWords();

  std::vector<engine::Ref<Page>> pages_;
  bool isOpen_ = false;
  float shown_ = 0;  // 0: off the screen, 1: completely visible
  int edition_ = 0;  // edition of the log when it was last read
};

DebugMenu& CreateDebugMenu();

}  // namespace devtools
