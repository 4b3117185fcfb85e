#pragma once

#include "state/game/game_work.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/logs/information_log_manager.h"

namespace ui {

// Creates the two logs, and destroys them together with the map's scene. It reports harvests and late answers
// of the server; everything else is reported by the code that causes it.
class UIInitializer : public engine::Component {
 public:
  explicit UIInitializer(const state::GameWork& work) : work_(work) {}

  void OnCreate() override;
  void OnDestroy() override;

 private:
  const state::GameWork& work_;
  engine::Ref<engine::Object> acquisitionLogManager_, informationLogManager_;
  std::uint64_t newsListener_ = 0;
};

// Shows or hides both logs. On screens other than the map they would cover the controls, so they are hidden
// there, and new lines wait until they are shown again.
void ShowLogs(bool shown);

}  // namespace ui
