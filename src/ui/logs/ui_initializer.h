#pragma once

#include "state/game/game_work.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/logs/information_log_manager.h"

namespace ui {

// Brings the two logs to the screen and takes them away again. They tell of harvests by themselves, and of
// all else when they are told. A part of the map's scene.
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

// Both belong to the map. Over other screens they would cover what the player does there: what happens
// meanwhile waits in them.
void ShowLogs(bool shown);

}  // namespace ui
