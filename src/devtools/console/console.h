#pragma once

#include "devtools/console/log_keeper.h"
#include "engine/canvas/names.h"
#include "ui/lists/list_view.h"

namespace devtools {

// Shows the last lines of the log over the lower half of the game, newest first. A tap on a line shows its
// whole text.
class Console : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::Text> m_Detail{"m_Detail"};

  void SetShown(bool shown) { object().SetActive(shown); }
  void SetKindShown(LogKind kind, bool shown);
  void ShowDetail(int index);  // index in the list

  const std::vector<LogLine>& lines() const { return lines_; }

  void OnUpdate() override;

 private:
  std::vector<LogKind> kinds_{LogKind::Info, LogKind::Warning, LogKind::Error};
  std::vector<LogLine> lines_;  // the lines that the list shows
  int edition_ = -1;            // edition of the log when it was last read
};

// Creates the console, hidden at first.
Console& CreateConsole();

}  // namespace devtools
