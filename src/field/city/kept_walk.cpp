#include "field/city/kept_walk.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <sstream>

#include "engine/address/address.h"
#include "engine/files/files.h"
#include "engine/files/full_folders.h"
#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_visits.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/call.h"
#include "framework/records/json.h"
#include "network/services/blocks.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/session_context.h"
#include "tiles/convert.h"
#include "ui/logs/information_log_manager.h"

namespace field {

using framework::WhileAlive;
using Point = network::records::Block::BackgroundVisitPoint;

namespace {

constexpr float kStep = 3;  // metres between two points
// Seconds: for a visit's answer; for the way to be counted, which happens every minute or two; between two
// attempts to send.
constexpr double kPatience = 15, kPatienceForWay = 150, kPause = 15;
constexpr std::size_t kMostSent = 200;  // points in a request

glm::vec3 PositionOf(const Map& map, const Point& point) {
  return tiles::Convert::CalculateWorldPosition(map.centre->centerLocation(), {point.lat, point.lng});
}

bool IsSettled(const Map& map, const Point& point) {
  return map.city->visits().IsSettled(PositionOf(map, point), point.radius);
}

// None for a line that was cut short or damaged: the server refuses a walk with a place that isn't on the
// map.
std::optional<Point> Read(const std::string& line) try {
  constexpr double kMostLat = 85, kMostLng = 180;
  const auto point = framework::Json<Point>::Deserialize(line);
  return point && std::abs(point->lat) <= kMostLat && std::abs(point->lng) <= kMostLng ? point : std::nullopt;
} catch (const framework::JsonError&) {
  return std::nullopt;
}

// Begins a line of its own, whatever became of the one before.
std::string LineOf(const Point& point) { return "\n" + framework::Json<Point>::Serialize(point) + "\n"; }

}  // namespace

// ---- What is kept

void KeptWalk::Open() {
  m_File = engine::Services::Current().folders.state /
           ("walk-" + engine::Escaped(m_Game.playerWork()->uniqId) + ".jsonl");
  const auto left = m_Left.extract(m_File);
  m_IsWritten = left.empty();
  std::istringstream lines(left ? left.mapped() : engine::ReadFile(m_File).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    if (const auto point = Read(line)) m_Owed.push_back(*point);
  }
}

void KeptWalk::Save(const std::string& lines) {
  if (engine::AppendToFile(m_File, lines)) return;
  m_IsWritten = false;
  engine::FullFolders::Report(m_File.parent_path());
}

void KeptWalk::WriteRest() {
  if (!m_IsWritten && !engine::FullFolders::Has(m_File.parent_path())) WriteAll();
}

// Where that fails, the file stays as it was.
void KeptWalk::WriteAll() {
  const std::string lines = Lines();
  std::error_code ignored;
  if (lines.empty()) std::filesystem::remove(m_File, ignored);
  m_IsWritten |= lines.empty() || engine::WriteFile(m_File, lines);
}

std::string KeptWalk::Lines() const {
  std::string lines;
  for (const Point& point : m_Owed) lines += LineOf(point);
  for (const auto* points : {&m_Visited, &m_Fresh})
    for (const Fresh& each : *points) lines += LineOf(each.point);
  return lines;
}

void KeptWalk::OnDestroy() {
  if (!m_IsWritten) m_Left[m_File] = Lines();
  WriteLeft();
}

bool KeptWalk::WriteLeft() {
  std::erase_if(m_Left, [](const auto& left) { return engine::WriteFile(left.first, left.second); });
  return m_Left.empty();
}

void KeptWalk::Pass(const glm::vec3& position, float radius) {
  if (!CityBlockManager::isGameOn()) return;
  if (m_File.empty()) Open();
  const bool isNearLast =
      m_Last && m_Last->radius == radius && glm::distance(PositionOf(m_Map, *m_Last), position) < kStep;
  if (isNearLast && !m_Fresh.empty()) return;
  const bool wasSettled = std::exchange(m_IsSettled, m_Map.city->visits().IsSettled(position, radius));
  if (isNearLast && (m_IsSettled || !wasSettled)) return;
  const auto place = tiles::Convert::WorldPositionToLocation(m_Map.centre->centerLocation(), position);
  const auto time = framework::TimeManager::instance()->GetUnixTimeMillisecond();
  m_Last = {place.longitude, place.latitude, static_cast<std::uint64_t>(time), radius, true};
  m_Fresh.push_back({*m_Last, engine::RealTime()});
  Save(LineOf(*m_Last));
}

void KeptWalk::Owe(const Points& points, bool isAskedFor) {
  if (m_File.empty()) Open();
  std::string lines;
  for (const Point& point : points) lines += LineOf(point);
  Save(lines);
  m_Owed.insert(m_Owed.end(), points.begin(), points.end());
  m_IsAskedFor |= isAskedFor;
}

// From the oldest on, so that a frame looks at few of them.
void KeptWalk::Settle() {
  const double now = engine::RealTime();
  if (!m_Visited.empty() && now - m_Visited.front().time > kPatienceForWay) OweVisited();
  for (; !m_Fresh.empty(); m_Fresh.pop_front()) {
    const auto& [point, time] = m_Fresh.front();
    if (IsSettled(m_Map, point)) {
      m_Visited.push_back(m_Fresh.front());
      continue;
    }
    if (now - time < kPatience) return;
    OweVisited();
    m_Owed.push_back(point);
  }
}

void KeptWalk::OweVisited() {
  for (const Fresh& each : m_Visited) m_Owed.push_back(each.point);
  m_Visited.clear();
}

void KeptWalk::OnCounted(std::int64_t time) {
  const auto isCounted = [&](const Fresh& each) { return std::cmp_less_equal(each.point.timestamp, time); };
  if (std::erase_if(m_Visited, isCounted) > 0) ClearFile();
}

// Of a long way, those that are owed stay in it until all are sent. Sent once more, they would change
// nothing.
void KeptWalk::ClearFile() {
  if (m_Owed.empty()) WriteAll();
}

// ---- Sending

void KeptWalk::OnUpdate() {
  constexpr double kBetweenWritings = 1;  // seconds
  if (engine::RealTime() >= m_NextWriting) {
    m_NextWriting = engine::RealTime() + kBetweenWritings;
    WriteRest();
  }
  if (!CityBlockManager::isGameOn() || m_File.empty()) return;
  Settle();
  if (!m_Owed.empty() && !m_IsSending && engine::RealTime() >= m_NextAttempt) Send();
}

void KeptWalk::Send() {
  m_IsSending = true;
  const auto end = m_Owed.begin() + static_cast<std::ptrdiff_t>(std::min(m_Owed.size(), kMostSent));
  std::make_shared<network::services::Block::BgVisit>()->PutBgVisit(
      {m_Owed.begin(), end}, WhileAlive(*this, [this](const auto& reply) { OnSent(reply); }),
      WhileAlive(*this, [this] { OnFailure(); }));
}

void KeptWalk::OnSent(const network::records::Block::BackGroundVisitResponse& reply) {
  const auto sent = m_Owed.begin() + static_cast<std::ptrdiff_t>(std::min(m_Owed.size(), kMostSent));
  const auto last = std::find_if(std::make_reverse_iterator(sent), m_Owed.rend(), [&](const Point& point) {
    return point.timestamp == reply.lastProcessedTimestamp;
  });
  if (last == m_Owed.rend()) return OnFailure();  // none was taken: it would be sent for ever
  m_Owed.erase(m_Owed.begin(), last.base());
  ClearFile();
  m_Painted += static_cast<int>(reply.reservedBlockIds.size());
  m_Waiting += reply.waiting;
  m_Metres += reply.metres;
  m_IsSending = false;
  if (m_Owed.empty()) TellArrival();
}

void KeptWalk::OnFailure() {
  m_IsSending = false;
  m_NextAttempt = engine::RealTime() + kPause;
  if (!std::exchange(m_IsFailureLogged, true)) spdlog::info("the walk is kept until the server takes it");
}

// The walk has brought more than blocks. Only a few steps: those before the game was closed, of which nobody
// wants to read.
void KeptWalk::TellArrival() {
  constexpr int kFewSteps = 100;  // metres
  m_IsFailureLogged = false;
  m_Map.city->states().Refresh();
  const int painted = std::exchange(m_Painted, 0), waiting = std::exchange(m_Waiting, 0),
            metres = std::exchange(m_Metres, 0);
  const bool isAskedFor = std::exchange(m_IsAskedFor, false);
  if (auto* log = ui::InformationLogManager::instance()) {
    const bool isNews = painted > 0 || metres > kFewSteps;
    if (isNews) log->AddBackgroundVisitedCount(painted, metres);
    if (isAskedFor && !isNews) log->AddNothingNew();
    if (waiting > 0) log->AddWaitingBlocks(waiting);
  }
  if (painted == 0 && metres == 0) return;
  m_Game.GetUpdateRequest() = {};
  m_Game.GetPlayerPackage(nullptr);
  if (painted > 0) m_Game.blockPaints().onOutdated.Raise();
}

}  // namespace field
