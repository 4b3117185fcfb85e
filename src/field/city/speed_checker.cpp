#include "field/city/speed_checker.h"

#include <utility>

#include "engine/scene/now.h"
#include "field/city/city_block_manager.h"
#include "field/city/kept_walk.h"
#include "field/world/map.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/call.h"
#include "network/services/spots.h"
#include "state/game/game_work.h"
#include "ui/dialogs/speed_alert_window.h"

namespace field {

namespace {

constexpr int kReturnsForAReminder = 5;

}  // namespace

void SpeedChecker::OnCreate() { m_SaveTime = engine::RealTime(); }

void SpeedChecker::SetEnabled(bool value) { Component::SetEnabled(value && CityBlockManager::isGameOn()); }

// The time spent switched off counts.
void SpeedChecker::OnEnable() { UpdateTime(static_cast<float>(engine::RealTime() - m_SaveTime)); }
void SpeedChecker::OnDisable() { m_SaveTime = engine::RealTime(); }
void SpeedChecker::OnUpdate() { UpdateTime(engine::Engine::Current().clock().delta); }

void SpeedChecker::UpdateTime(float deltaTime) {
  m_ElapsedTime += deltaTime;
  // After a report, the way that the server hasn't heard of yet no longer counts: that goes first.
  const bool isOwed = m_Map.keptWalk && m_Map.keptWalk->isOwed();
  // Once that is told, the server knows more of the day.
  const bool isTold = std::exchange(m_IsOwed, isOwed) && !isOwed;
  if (!isTold && m_ElapsedTime < m_IntervalTime * (isOwed ? 2 : 1)) return;
  m_ElapsedTime = 0;
  const std::int64_t now = framework::TimeManager::instance()->GetUnixTimeMillisecond();
  std::make_shared<network::services::MySpeeds>()->Post(
      framework::WhileAlive(*this, [this, now](const auto& speed) {
        if (m_Map.keptWalk) m_Map.keptWalk->OnCounted(now);
        OnPostSpeed(speed);
      }));
}

void SpeedChecker::OnPostSpeed(const network::records::Spots::Speed& speed) {
  m_Game.ReflectSpeed(speed);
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
