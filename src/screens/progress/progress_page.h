#pragma once

#include "engine/canvas/names.h"
#include "screens/progress/event_banner.h"
#include "screens/progress/progress_row.h"
#include "ui/lists/list_view.h"

namespace screens {

// The properties in which the lists of rallies and of achievements differ.
struct ProgressLook {
  std::vector<const char*> tabTextIds;
  const char* emptyTextId = nullptr;  // null: the screen sets the text
  const char* placement;              // placement of the page's event banner
  ui::theme::ButtonStyle buttonStyle = ui::theme::ButtonStyle::Secondary;
};

// Tabs, and below them a list with the player's progress. What the button under the list does depends on the
// screen.
class ProgressPage : public engine::Component {
 public:
  // -- Parts of the template
  struct Tab {
    engine::Ref<engine::Toggle> toggle;
    engine::Ref<engine::Text> badge;
  };
  std::vector<Tab> m_Tabs;
  engine::Wired<EventBanner> m_Banner{"m_Banner"};
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::Button> m_Button{"m_Button"};
  engine::Wired<engine::Text> m_TextButton{"m_TextButton"};
  std::string m_Placement;
  void OnActiveTabChanged(int tab);

  void Setup(int tab, std::function<void(int tab)> onTab);
  void SetBadge(int tab, int count);  // sets the number on the tab's badge
  void ShowBanner(bool shown);
  // Shows the list from the top. `fill` sets what a row shows, and what a tap on it does.
  using Fill = std::function<void(ProgressRow& row, int index)>;
  void Show(int count, Fill fill);

 private:
  std::function<void(int tab)> onTab_;
};

// Adds a page that fills the room of a screen.
ProgressPage& AddProgressPage(engine::Object& room, const masterdata::Database& tables,
                              const ProgressLook& look);

}  // namespace screens
