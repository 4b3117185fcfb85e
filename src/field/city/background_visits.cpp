#include "field/city/background_visits.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <sstream>

#include "engine/random/random.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "framework/location/gps_manager.h"
#include "framework/objects/call.h"
#include "framework/records/json.h"
#include "network/services/blocks.h"
#include "state/game/game_work.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/circle.h"
#include "state/game/session/session_context.h"
#include "ui/dialogs/message_box.h"
#include "ui/logs/information_log_manager.h"

namespace field {

using engine::Services;
using framework::WhileAlive;
using network::records::FieldEfficacy;
using enum BackgroundVisits::BackgroundMode;

namespace {

constexpr char kMarker[] = "BackgroundInfo_HasEfficacy", kEfficacies[] = "BackgroundInfo_CircleRangeUp";
constexpr char kWaiting[] = "1";
constexpr std::uint64_t kSamplingMilliseconds = 3000;  // positions closer than this are one
constexpr int kRecordsPerSend = 100;

std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, separator);) {
    if (!part.empty()) parts.push_back(part);
  }
  return parts;
}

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

// Whose failure is heard of, instead of ending in a dialog.
struct WalkRequest : network::services::Block::BgVisit {
  void Put(const std::vector<network::records::Block::BackgroundVisitPoint>& points,
           std::function<void(const network::records::Block::BackGroundVisitResponse&)> onSuccess,
           std::function<void()> onFailure) {
    Clear();
    PutJson(network::Repeat::IfUnseen, network::records::Block::PutBackgroudVisitBody{points},
            WithData(std::move(onSuccess)), {.onFailure = [onFailure = std::move(onFailure)](const auto&) {
              onFailure();
              return true;
            }});
  }
};

}  // namespace

BackgroundVisits::BackgroundVisits(state::GameWork& game) : m_Game(game), m_BackgroundCrypto(MakeCrypto()) {}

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
  m_BackgroundMode = SendEnable;
}

void BackgroundVisits::OnFocus(bool focused) {
  if (!focused && m_BackgroundMode == Idle) {
    m_CircleRangeUpEfficacyList = m_Game.circle().efficacies();
    SaveBackgroundRequiredInfo(true);
    m_BackgroundMode = Background;
  } else if (focused && m_BackgroundMode == Background) {
    Services::Current().location->InsertCurrentLocationData();
    m_BackgroundMode = SendEnable;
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
    for (const std::string& part : Split(m_BackgroundCrypto.DecryptText(kept), '#')) {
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

// ---- Sending

void BackgroundVisits::OnUpdate() {
  constexpr auto kRunning = engine::Location::Status::Running;
  auto& location = *Services::Current().location;
  if (m_BackgroundMode != SendEnable || !CityBlockManager::isGameOn() || location.GetStatus() != kRunning)
    return;
  const auto fixes = location.GetBackgroundLocationDatas(kRecordsPerSend);
  const Points points = fixes.size() > 2 ? ReadPoints(fixes) : Points();
  points.size() > 1 ? Send(points) : EndWalk();
}

BackgroundVisits::Points BackgroundVisits::ReadPoints(const std::vector<engine::StoredFix>& fixes) const {
  Points points;
  for (const auto& [time, place, inFront] : fixes) {
    const auto timestamp = static_cast<std::uint64_t>(time);
    if (!points.empty() && timestamp - points.back().timestamp <= kSamplingMilliseconds) {
      points.back().foreground |= inFront;
      continue;
    }
    const float radius = m_Game.circle().GetRadiusByUnixTime(time / 1000, &m_CircleRangeUpEfficacyList);
    points.push_back({place.longitude, place.latitude, timestamp, radius, inFront});
  }
  return points;
}

void BackgroundVisits::Send(const Points& points) {
  m_BackgroundMode = Sending;
  std::make_shared<WalkRequest>()->Put(
      points, WhileAlive(*this, [=, this](const auto& reply) { OnSent(points, reply); }),
      WhileAlive(*this, [this] { OnFailure(); }));
}

void BackgroundVisits::OnSent(const Points& points,
                              const network::records::Block::BackGroundVisitResponse& reply) {
  const std::uint64_t last = reply.lastProcessedTimestamp;
  if (last < points.front().timestamp) return OnFailure();  // none was taken: it would be sent for ever
  m_BackgroundVisitCount += static_cast<int>(reply.reservedBlockIds.size());
  const auto point =
      std::ranges::find(points, last, &network::records::Block::BackgroundVisitPoint::timestamp);
  Services::Current().location->DeleteBackgroundDatasByTime(static_cast<std::int64_t>(last),
                                                            point != points.end() && point->foreground);
  m_BackgroundMode = SendEnable;
}

// The walk stays on the device and is sent after the next return to the app.
void BackgroundVisits::OnFailure() {
  spdlog::warn("the walk in the background could not be sent");
  m_BackgroundMode = Idle;
  if (!std::exchange(m_IsFailureShown, true)) ui::MessageBox::Show("", "バックグラウンド塗りエラー");
}

void BackgroundVisits::EndWalk() {
  m_BackgroundMode = Idle;
  if (m_BackgroundVisitCount > 0) TellPaints(std::exchange(m_BackgroundVisitCount, 0));
  SaveBackgroundRequiredInfo(false);
  if (auto* blocks = CityBlockManager::instance()) blocks->states().Refresh();
}

// The walk has brought more than blocks.
void BackgroundVisits::TellPaints(int count) {
  if (auto* log = ui::InformationLogManager::instance()) log->AddBackgroundVisitedCount(count);
  m_Game.GetUpdateRequest() = {};
  m_Game.GetPlayerPackage(nullptr);
  m_Game.blockPaints().onOutdated.Raise();
}

}  // namespace field
