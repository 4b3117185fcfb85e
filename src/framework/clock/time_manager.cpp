#include "framework/clock/time_manager.h"

#include "engine/scene/engine.h"

namespace framework {

void TimeManager::SetUnixTimeMillisecond(std::int64_t unixTimeMillisecond) {
  m_UnixTimeMillisecond = static_cast<double>(unixTimeMillisecond);
}

std::int32_t TimeManager::GetUnixTime() const {
  return static_cast<std::int32_t>(GetUnixTimeMillisecond() / 1000);
}

std::int64_t TimeManager::GetUnixTimeMillisecond() const {
  return static_cast<std::int64_t>(m_UnixTimeMillisecond);
}

DateTime TimeManager::GetDateTime() const { return UnixTimeToDate(GetUnixTimeMillisecond() / 1000); }

void TimeManager::OnUpdate() {
  if (m_UnixTimeMillisecond > 0) m_UnixTimeMillisecond += engine::Engine::Current().clock().delta * 1000.0;
}

}  // namespace framework
