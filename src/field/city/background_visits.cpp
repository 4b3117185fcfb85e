#include "field/city/background_visits.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <limits>

#include "engine/random/random.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/world/map.h"
#include "framework/location/gps_manager.h"
#include "framework/records/json.h"
#include "framework/text/split.h"
#include "state/game/game_work.h"
#include "state/game/session/circle.h"

namespace field {

using engine::Services;
using network::records::FieldEfficacy;
using enum BackgroundVisits::BackgroundMode;

namespace {

constexpr char kMarker[] = "BackgroundInfo_HasEfficacy", kEfficacies[] = "BackgroundInfo_CircleRangeUp";
constexpr char kWaiting[] = "1";
constexpr std::uint64_t kSamplingMilliseconds = 3000;  // positions closer than this are one

// Each installation hides its values with a key of its own.
framework::Crypto MakeCrypto() {
  constexpr char kKey[] = "BackgroundInfo_Key";
  constexpr std::size_t kLength = 16;
  auto& secrets = *Services::Current().secrets;
  std::string key = secrets.Get(kKey);
  if (key.size() != 2 * kLength) secrets.Set(kKey, key = engine::RandomHex(kLength));
  return {key.substr(0, kLength), key.substr(kLength)};
}

// From now on, the phone keeps where it goes while the app is away.
void Record() {
  if (auto* gps = framework::GPSManager::instance()) gps->SetBackgroundEnabled(true, std::nullopt);
}

}  // namespace

BackgroundVisits::BackgroundVisits(const Map& map, state::GameWork& game)
    : m_Map(map), m_Game(game), m_BackgroundCrypto(MakeCrypto()) {}

void BackgroundVisits::OnStart() {
  m_BackgroundMode = Title;
  if (IsWalkWaiting()) Record();
}

void BackgroundVisits::RestoreBackgroundRequiredInfo() {
  Record();
  if (m_BackgroundMode != None && m_BackgroundMode != Title) return;
  m_BackgroundMode = Idle;
  if (!IsWalkWaiting()) return;
  LoadEfficacies();
  m_BackgroundMode = Returned;
}

void BackgroundVisits::OnFocus(bool focused) {
  if (!focused && m_BackgroundMode == Idle) {
    m_CircleRangeUpEfficacyList = m_Game.circle().efficacies();
    SaveBackgroundRequiredInfo(true);
    m_BackgroundMode = Background;
  } else if (focused && m_BackgroundMode == Background) {
    Services::Current().location->InsertCurrentLocationData();
    m_BackgroundMode = Returned;
  }
}

// ---- What is kept

bool BackgroundVisits::IsWalkWaiting() const {
  const auto marker = Services::Current().preferences->Get<std::string>(kMarker);
  return m_BackgroundCrypto.DecryptText(marker) == kWaiting;
}

void BackgroundVisits::LoadEfficacies() {
  const auto kept = Services::Current().preferences->Get<std::string>(kEfficacies);
  m_CircleRangeUpEfficacyList.clear();
  try {
    const std::string list = m_BackgroundCrypto.DecryptText(kept);
    for (const std::string_view part : framework::Split(list, '#')) {
      const auto efficacy = framework::Json<FieldEfficacy>::Deserialize(part);
      if (!efficacy) return;
      m_CircleRangeUpEfficacyList.push_back(*efficacy);
    }
  } catch (const framework::JsonError&) {  // those before it count
  }
}

void BackgroundVisits::SaveBackgroundRequiredInfo(bool waiting) {
  std::vector<std::string> efficacies;
  for (const FieldEfficacy& e : m_CircleRangeUpEfficacyList)
    efficacies.push_back(framework::Json<FieldEfficacy>::Serialize(e));
  const auto hide = [&](const std::string& text) {
    return waiting ? m_BackgroundCrypto.EncryptText(text) : std::string();
  };
  auto& preferences = *Services::Current().preferences;
  preferences.Set(kMarker, hide(kWaiting));
  preferences.Set(kEfficacies, hide(fmt::format("{}", fmt::join(efficacies, "#"))));
  preferences.Flush();
}

// ---- The return

void BackgroundVisits::OnUpdate() {
  constexpr auto kRunning = engine::Location::Status::Running;
  auto& location = *Services::Current().location;
  if (m_BackgroundMode != Returned || !CityBlockManager::isGameOn() || location.GetStatus() != kRunning)
    return;
  m_BackgroundMode = Idle;
  const auto fixes = location.GetBackgroundLocationDatas(std::numeric_limits<int>::max());
  if (!fixes.empty()) {
    m_Map.keptWalk->Owe(ReadPoints(fixes, m_CircleRangeUpEfficacyList));
    location.DeleteBackgroundDatasByTime(fixes.back().time, true);
  }
  SaveBackgroundRequiredInfo(false);
}

void BackgroundVisits::Add(const std::vector<engine::StoredFix>& fixes) {
  m_Map.keptWalk->Owe(ReadPoints(fixes, m_Game.circle().efficacies()), true);
}

KeptWalk::Points BackgroundVisits::ReadPoints(const std::vector<engine::StoredFix>& fixes,
                                              const Efficacies& efficacies) const {
  KeptWalk::Points points;
  for (const auto& [time, place, inFront] : fixes) {
    const auto timestamp = static_cast<std::uint64_t>(time);
    if (!points.empty() && timestamp - points.back().timestamp <= kSamplingMilliseconds) {
      points.back().foreground |= inFront;
      continue;
    }
    const float radius = m_Game.circle().GetRadiusByUnixTime(time / 1000, &efficacies);
    points.push_back({place.longitude, place.latitude, timestamp, radius, inFront});
  }
  return points;
}

}  // namespace field
