#include "framework/location/location_manager.h"

#include <algorithm>

#include "engine/services/services.h"

namespace framework {

void LocationManager::Create() {
  if (s_Plugin != nullptr) return;
  s_Plugin = engine::Services::Current().location;
  s_Plugin->Create();
}

void LocationManager::Destroy() {
  if (s_Plugin != nullptr) s_Plugin->Destroy();
  s_Plugin = nullptr;
}

void LocationManager::Start(int minTime, bool background) {
  constexpr float kMinDistance = 1;
  if (s_Plugin != nullptr) s_Plugin->Start(std::max(1, minTime), kMinDistance, background);
}

void LocationManager::Stop() {
  if (s_Plugin != nullptr) s_Plugin->Stop();
}

LocationManager::Status LocationManager::GetStatus() {
  return s_Plugin != nullptr ? static_cast<Status>(s_Plugin->GetStatus()) : Status::Stopped;
}

engine::Fix LocationManager::GetLocationData() {
  return s_Plugin != nullptr ? s_Plugin->GetData() : engine::Fix{};
}

void LocationManager::SetBackgroundMode(bool isBackground, int minTime, std::int64_t remainTime) {
  if (s_Plugin != nullptr) s_Plugin->SetBackgroundMode(isBackground, minTime, remainTime);
}

std::vector<engine::StoredFix> LocationManager::GetBackgroundDatas(int count) {
  if (s_Plugin == nullptr) return {};
  return s_Plugin->GetBackgroundLocationDatas(count);
}

void LocationManager::DeleteBackgroundDatasByTime(std::int64_t unixTimeMillisecond, bool deleteMe) {
  if (s_Plugin != nullptr) s_Plugin->DeleteBackgroundDatasByTime(unixTimeMillisecond, deleteMe);
}

void LocationManager::InsertCurrentLocationData() {
  if (s_Plugin != nullptr) s_Plugin->InsertCurrentLocationData();
}

}  // namespace framework
