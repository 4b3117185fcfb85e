#include "framework/location/location_manager.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <string_view>

#include "engine/services/services.h"

namespace Fwk::Core {

namespace {

template <class T>
bool Parse(std::string_view text, T& value) {
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, value);
  return error == std::errc() && stop == end;
}

}  // namespace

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

LocationManager::LocationData LocationManager::GetLocationData() {
  if (s_Plugin == nullptr) return {};
  const std::string text = s_Plugin->GetData();
  std::array<std::string_view, 3> fields;
  std::string_view rest = text;
  for (std::string_view& field : fields) {
    field = rest.substr(0, rest.find(','));
    rest.remove_prefix(std::min(rest.size(), field.size() + 1));
  }
  LocationData data;
  const bool valid =
      Parse(fields[0], data.timestamp) && Parse(fields[1], data.latitude) && Parse(fields[2], data.longitude);
  return valid ? data : LocationData{};
}

void LocationManager::SetBackgroundMode(bool isBackground, int minTime, std::int64_t remainTime) {
  if (s_Plugin != nullptr) s_Plugin->SetBackgroundMode(isBackground, minTime, remainTime);
}

std::string LocationManager::GetBackgroundDatas(int count) {
  return s_Plugin != nullptr ? s_Plugin->GetBackgroundLocationDatas(count) : "";
}

void LocationManager::DeleteBackgroundDatasByTime(std::int64_t unixTimeMillisecond, bool deleteMe) {
  if (s_Plugin != nullptr) s_Plugin->DeleteBackgroundDatasByTime(unixTimeMillisecond, deleteMe);
}

void LocationManager::InsertCurrentLocationData() {
  if (s_Plugin != nullptr) s_Plugin->InsertCurrentLocationData();
}

}  // namespace Fwk::Core
