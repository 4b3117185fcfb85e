#include "field/walk/speed_checker.h"

#include "engine/scene/now.h"
#include "field/city/city_block_manager.h"
#include "field/walk/kept_walk.h"
#include "field/world/map.h"
#include "framework/objects/call.h"
#include "network/services/spots.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "ui/dialogs/speed_alert_window.h"
#include "ui/logs/acquisition_log_manager.h"

namespace field {

namespace {

constexpr float kInterval = 60;  // seconds
constexpr int kReturnsForAReminder = 5;

}  // namespace

void SpeedChecker::OnCreate() {
  saveTime_ = engine::RealTime();
  map_.keptWalk->onTold.Add(*this, [this] { Report(); });
}

void SpeedChecker::SetEnabled(bool value) { Component::SetEnabled(value && CityBlockManager::isGameOn()); }

// The time while the checker was disabled counts, too.
void SpeedChecker::OnEnable() { UpdateTime(static_cast<float>(engine::RealTime() - saveTime_)); }
void SpeedChecker::OnDisable() { saveTime_ = engine::RealTime(); }
void SpeedChecker::OnUpdate() { UpdateTime(engine::Engine::Current().clock().delta); }

void SpeedChecker::UpdateTime(float deltaTime) {
  elapsedTime_ += deltaTime;
  if (elapsedTime_ < kInterval) return;
  elapsedTime_ = 0;
  map_.keptWalk->Tell();
}

void SpeedChecker::Report() {
  if (!enabled()) return;
  std::make_shared<network::services::MySpeeds>()->Post(
      framework::WhileAlive(*this, [this](const auto& speed) { OnPostSpeed(speed); }));
}

void SpeedChecker::OnPostSpeed(const network::records::Spots::Speed& speed) {
  const auto experience = [&] { return game_.playerWork() ? game_.playerWork()->rankExp() : 0; };
  const std::int64_t before = experience();
  game_.ReflectSpeed(speed);
  // Without new blocks, this is the rest that earlier ones have brought.
  auto* log = ui::AcquisitionLogManager::instance();
  if (log != nullptr && speed.reservedBlockIds.empty()) log->AddRankExp(experience() - before);
  map_.keptWalk->OnCounted(speed.reservedBlockIds);
  onDynamicSpots.Raise(speed.dynamicSpots);
}

void SpeedChecker::OnPause(bool paused) {
  if (paused || !enabled() || displaySpeedAlertWindow_ || ++counter_ < kReturnsForAReminder) return;
  counter_ = 0;
  displaySpeedAlertWindow_ =
      ui::SpeedAlertWindow::Show(framework::WhileAlive(*this, [this] { displaySpeedAlertWindow_ = false; }));
}

}  // namespace field
