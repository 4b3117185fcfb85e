#pragma once

#include <vector>

#include "devtools/menu/page.h"
#include "engine/input/event.h"
#include "framework/objects/singleton.h"
#include "ui/widgets/switch.h"

namespace devtools {

// Pages of controls on a sheet that slides over the running game from the left.
class DebugMenu : public framework::SingletonBehaviour<DebugMenu> {
 public:
  static constexpr auto kKey = static_cast<engine::Key>(SDLK_F1);  // opens and closes it

  // -- Parts of the template
  engine::Wired<engine::Rect> m_Sheet{"m_Sheet"};
  engine::Wired<ui::ObjectSwitcher> m_Room{"m_Room"};      // shows one of the pages
  engine::Wired<engine::Text> m_LastWords{"m_LastWords"};  // of the log: what came of a press

  // Made at its first use, behind the others. The first one lists them.
  Page& page(const std::string& name);
  const std::vector<engine::Ref<Page>>& pages() const { return pages_; }
  void ShowPage(int index) { m_Room->Set(index); }

  void Open();
  void Close();
  bool isOpen() const { return isOpen_; }
  bool isHidden() const { return shown_ == 0; }  // it has slid out

  void OnUpdate() override;

 private:
  void OnBackKey();
  void ShowLastWords();

  std::vector<engine::Ref<Page>> pages_;
  bool isOpen_ = false;
  float shown_ = 0;  // 0 to 1
  int edition_ = 0;  // of the log
};

DebugMenu& CreateDebugMenu();

}  // namespace devtools
