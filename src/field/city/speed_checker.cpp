#include "field/city/speed_checker.h"

#include "engine/scene/now.h"
#include "field/city/city_block_manager.h"
#include "field/city/kept_walk.h"
#include "field/world/map.h"
#include "framework/objects/call.h"
#include "network/services/spots.h"
#include "state/game/game_work.h"
#include "ui/dialogs/speed_alert_window.h"

namespace field {

namespace {

constexpr int kReturnsForAReminder = 5;

}  // namespace

void SpeedChecker::OnCreate() {
  m_SaveTime = engine::RealTime();
  m_Map.keptWalk->onTold.Add(*this, [this] { Report(); });
}

void SpeedChecker::SetEnabled(bool value) { Component::SetEnabled(value && CityBlockManager::isGameOn()); }

// The time spent switched off counts.
void SpeedChecker::OnEnable() { UpdateTime(static_cast<float>(engine::RealTime() - m_SaveTime)); }
void SpeedChecker::OnDisable() { m_SaveTime = engine::RealTime(); }
void SpeedChecker::OnUpdate() { UpdateTime(engine::Engine::Current().clock().delta); }

void SpeedChecker::UpdateTime(float deltaTime) {
  m_ElapsedTime += deltaTime;
  if (m_ElapsedTime < m_IntervalTime) return;
  m_ElapsedTime = 0;
  m_Map.keptWalk->Tell();
}

void SpeedChecker::Report() {
  if (!enabled()) return;
  std::make_shared<network::services::MySpeeds>()->Post(
      framework::WhileAlive(*this, [this](const auto& speed) { OnPostSpeed(speed); }));
}

void SpeedChecker::OnPostSpeed(const network::records::Spots::Speed& speed) {
  m_Game.ReflectSpeed(speed);
  if (speed.paintedBlocks > 0) m_Map.keptWalk->ShowPaints();
  if (speed.addedQmp > 0) onSuccess.Raise();
  onDynamicSpots.Raise(speed.dynamicSpots);
}

void SpeedChecker::OnPause(bool paused) {
  if (paused || !enabled() || m_DisplaySpeedAlertWindow || ++m_Counter < kReturnsForAReminder) return;
  m_Counter = 0;
  m_DisplaySpeedAlertWindow =
      ui::SpeedAlertWindow::Show(framework::WhileAlive(*this, [this] { m_DisplaySpeedAlertWindow = false; }));
}

}  // namespace field
