#include "field/city/kept_walk.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <sstream>

#include "engine/address/address.h"
#include "engine/files/files.h"
#include "engine/files/full_folders.h"
#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/world/map.h"
#include "framework/location/gps_manager.h"
#include "framework/objects/call.h"
#include "framework/records/json.h"
#include "network/services/blocks.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/circle.h"
#include "state/game/session/session_context.h"
#include "ui/logs/information_log_manager.h"

namespace field {

using framework::WhileAlive;
using Point = network::records::Block::BackgroundVisitPoint;

namespace {

constexpr std::int64_t kStep = 3000;    // milliseconds: of positions that are closer, one is enough
constexpr double kPause = 15;           // seconds between two attempts to send
constexpr std::size_t kMostSent = 200;  // points in a request

// None for a line that was cut short.
std::optional<Point> Read(const std::string& line) try {
  return framework::Json<Point>::Deserialize(line);
} catch (const framework::JsonError&) {
  return std::nullopt;
}

// Begins a line of its own, whatever became of the one before.
std::string LineOf(const Point& point) { return "\n" + framework::Json<Point>::Serialize(point) + "\n"; }

}  // namespace

// ---- What is kept

void KeptWalk::Open() {
  if (!m_File.empty()) return;
  m_File = engine::Services::Current().folders.state /
           ("walk-" + engine::Escaped(m_Game.playerWork()->uniqId) + ".jsonl");
  const auto left = m_Left.extract(m_File);
  m_IsWritten = left.empty();
  std::istringstream lines(left ? left.mapped() : engine::ReadFile(m_File).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    if (const auto point = Read(line)) m_Late.push_back(*point);
  }
}

// On the spot, too: so the server knows that somebody rests.
void KeptWalk::Follow() {
  const auto* gps = framework::GPSManager::instance();
  if (gps == nullptr || gps->isAbroad()) return;
  const auto& [time, place, heading, accuracy] = gps->seen();
  if (std::abs(time - m_SeenAt) < kStep) return;
  m_SeenAt = time;
  m_Fresh.push_back(
      {place.longitude, place.latitude, static_cast<std::uint64_t>(time), m_Game.circle().radius(), true});
  if (engine::AppendToFile(m_File, LineOf(m_Fresh.back()))) return;
  m_IsWritten = false;
  engine::FullFolders::Report(m_File.parent_path());
}

void KeptWalk::Add(const Points& points) {
  Open();
  std::uint64_t last = 0;
  for (const Point& point : points) {
    if (point.timestamp < last + kStep) continue;
    last = point.timestamp;
    m_Late.push_back(point);
  }
  m_IsAskedFor = true;
  m_IsWritten = false;
  WriteAll();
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
  for (const auto* points : {&m_Late, &m_Fresh})
    for (const Point& point : *points) lines += LineOf(point);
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

// ---- Telling

void KeptWalk::OnUpdate() {
  constexpr double kBetweenWritings = 1;  // seconds
  if (!CityBlockManager::isGameOn()) return;
  Open();
  Follow();
  if (!m_IsWritten && engine::RealTime() >= m_NextWriting &&
      !engine::FullFolders::Has(m_File.parent_path())) {
    m_NextWriting = engine::RealTime() + kBetweenWritings;
    WriteAll();
  }
  GoOn();
}

void KeptWalk::Tell() {
  m_IsDue = true;
  GoOn();
}

void KeptWalk::GoOn() {
  if (m_IsSending || engine::RealTime() < m_NextAttempt) return;
  if (!m_Late.empty()) return Send(m_Late);
  if (!m_IsDue) return;
  if (!m_Fresh.empty()) return Send(m_Fresh);
  m_IsDue = false;
  onTold.Raise();
}

void KeptWalk::Send(Points& points) {
  m_IsSending = true;
  const auto count = static_cast<std::ptrdiff_t>(std::min(points.size(), kMostSent));
  std::make_shared<network::services::Block::BgVisit>()->PutBgVisit(
      {points.begin(), points.begin() + count},
      WhileAlive(*this, [=, &points, this](const auto& reply) { OnSent(points, count, reply); }),
      WhileAlive(*this, [this] { OnFailure(); }));
}

void KeptWalk::OnSent(Points& points, std::ptrdiff_t count,
                      const network::records::Block::BackGroundVisitResponse& reply) {
  const auto sent = points.begin() + count;
  const auto last = std::find_if(std::make_reverse_iterator(sent), points.rend(), [&](const Point& point) {
    return point.timestamp == reply.lastProcessedTimestamp;
  });
  if (last == points.rend()) return OnFailure();  // none was taken: it would be sent for ever
  points.erase(points.begin(), last.base());
  m_IsSending = m_IsFailureLogged = false;
  m_Game.announces().EnqueueBlockBonus(reply.blockBonuses);
  const int painted = static_cast<int>(reply.reservedBlockIds.size());
  if (&points == &m_Late) {
    m_Painted += painted;
    m_Waiting += reply.waiting;
    m_Metres += reply.metres;
    if (m_Late.empty()) TellArrival();
  } else if (painted > 0) {
    ShowPaints();
  }
  // Of a long way, all stay in the file until the last is sent.
  if (m_Late.empty()) WriteAll();
}

void KeptWalk::OnFailure() {
  m_IsSending = false;
  m_NextAttempt = engine::RealTime() + kPause;
  if (!std::exchange(m_IsFailureLogged, true)) spdlog::info("the walk is kept until the server takes it");
}

// The walk has brought more than blocks.
void KeptWalk::ShowPaints() {
  m_Map.city->states().Refresh();
  m_Game.GetUpdateRequest() = {};
  m_Game.GetPlayerPackage(nullptr);
  m_Game.blockPaints().onOutdated.Raise();
}

// Nobody wants to read of the few steps before the game was closed.
void KeptWalk::TellArrival() {
  constexpr int kFewSteps = 100;  // metres
  const int painted = std::exchange(m_Painted, 0), waiting = std::exchange(m_Waiting, 0),
            metres = std::exchange(m_Metres, 0);
  const bool isAskedFor = std::exchange(m_IsAskedFor, false);
  if (auto* log = ui::InformationLogManager::instance()) {
    const bool isNews = painted > 0 || metres > kFewSteps;
    if (isNews) log->AddBackgroundVisitedCount(painted, metres);
    if (isAskedFor && !isNews) log->AddNothingNew();
    if (waiting > 0) log->AddWaitingBlocks(waiting);
  }
  if (painted > 0) ShowPaints();
  m_IsDue = true;  // the report that follows tells of the day
}

}  // namespace field
