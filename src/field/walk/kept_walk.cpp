#include "field/walk/kept_walk.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <sstream>

#include "engine/address/address.h"
#include "engine/files/files.h"
#include "engine/files/full_folders.h"
#include "engine/scene/now.h"
#include "engine/services/services.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/entities/works/spot_text.h"
#include "field/world/map.h"
#include "framework/location/gps_manager.h"
#include "framework/objects/call.h"
#include "framework/records/json.h"
#include "framework/records/make_shape.h"
#include "framework/text/sha256.h"
#include "network/services/blocks.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/circle.h"
#include "state/game/session/session_context.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/logs/information_log_manager.h"

template const framework::Shape& framework::ShapeOf<field::KeptWalk::Result>();

namespace field {

using framework::WhileAlive;
using Point = network::records::Block::BackgroundVisitPoint;

namespace {

constexpr std::int64_t kStep = 3000;        // least milliseconds between two positions
constexpr double kPause = 15;               // seconds between two attempts to send
constexpr std::ptrdiff_t kMostSent = 1000;  // points in one request

// Seconds after a leap until the next report. Until the server has some positions from the new place, it
// takes the way there for a ride.
constexpr double kSomePositions = 10;
constexpr double kNever = std::numeric_limits<double>::infinity();

// Parses a line of the file. Returns nullopt for a line that was cut short.
template <class Record>
std::optional<Record> Read(const std::string& line) try {
  return framework::Json<Record>::Deserialize(line);
} catch (const framework::JsonError&) {
  return std::nullopt;
}

engine::Abroad& Abroad() { return engine::Services::Current().location->abroad(); }

// Returns the line for a record. It begins with a line break, because the previous line may have been cut
// short.
template <class Record>
std::string LineOf(const Record& record) {
  return "\n" + framework::Json<Record>::Serialize(record) + "\n";
}

}  // namespace

// ---- What is kept

// Reads the file. A line without a time isn't a position, but a result.
void KeptWalk::Open() {
  if (!file_.empty()) return;
  file_ = engine::Services::Current().folders.state /
          ("walk-" + engine::Escaped(game_.playerWork()->uniqId) + ".jsonl");
  const auto left = left_.extract(file_);
  isWritten_ = left.empty();
  std::istringstream lines(left ? left.mapped() : engine::ReadFile(file_).value_or(""));
  for (std::string line; std::getline(lines, line);) {
    const auto point = Read<Point>(line);
    if (point && point->timestamp > 0) {
      AddLate(*point);
    } else if (const auto result = Read<Result>(line)) {
      Collect(*result);
      result_.part = result->part;  // the last line is the newest
      isResultAwaited_ = true;
    }
  }
  // The last run may have ended just before the report.
  isReportDue_ = isResultAwaited_ && late_.empty();
  if (isReportDue_) reportAt_ = engine::RealTime();
}

void KeptWalk::AddLate(const Point& point) {
  (Abroad().IsOutside({point.lat, point.lng}) ? unlaid_ : late_).push_back(point);
}

// Records the device's position, even if the player stands still, so that the server knows about rests.
void KeptWalk::Follow() {
  const auto* gps = framework::GPSManager::instance();
  if (gps == nullptr) return;
  const auto& [time, place, heading, accuracy] = gps->seen();
  if (std::abs(time - seenAt_) < kStep) return;
  seenAt_ = time;
  const bool isOutside = Abroad().IsOutside(place);
  if (isOutside && Abroad().isWanted == false) return;
  Points& points = isOutside ? unlaid_ : fresh_;
  points.push_back(
      {place.longitude, place.latitude, static_cast<std::uint64_t>(time), game_.circle().radius(), true});
  if (engine::AppendToFile(file_, LineOf(points.back()))) return;
  isWritten_ = false;
  engine::FullFolders::Report(file_.parent_path());
}

void KeptWalk::LayAbroad() {
  if (unlaid_.empty()) return;
  if (Abroad().isWanted != true) return AskAbroad();
  engine::Abroad::Walk walk{engine::Services::Current().location->place()};
  for (Point& point : std::exchange(unlaid_, {})) {
    engine::Fix fix{static_cast<std::int64_t>(point.timestamp), {point.lat, point.lng}};
    Abroad().Lay(fix, walk);
    point.lat = fix.place.latitude;
    point.lng = fix.place.longitude;
    late_.push_back(point);
  }
  WriteAll();
}

// Asks the player whether walks abroad count, as soon as the map is visible. Asks again for the next file,
// and in the next run of the game, unless the answer was Yes. Without an answer, the walk is kept until then.
void KeptWalk::AskAbroad() {
  const auto* log = ui::InformationLogManager::instance();
  if (hasAsked_ || log == nullptr || !log->object().activeInHierarchy() || ui::Dialog::IsAnyOpen()) return;
  hasAsked_ = true;
  ui::MessageBox::ShowYesNo(ui::ClientText("WALK_ABROAD"), ui::ClientText("SYSTEM_DIALOG_INFORMATION"),
                            [] { Abroad().isWanted = true; },
                            WhileAlive(*this,
                                       [this] {
                                         Abroad().isWanted = false;
                                         unlaid_.clear();
                                         isResultAwaited_ &= isCounting();  // of another walk
                                         WriteAll();
                                       }),
                            {.mayWait = true});
}

void KeptWalk::Add(const Points& points) {
  Open();
  std::uint64_t last = 0;
  for (const Point& point : points) {
    if (point.timestamp < last + kStep) continue;
    last = point.timestamp;
    AddLate(point);
  }
  isResultAwaited_ = true;
  isWritten_ = hasAsked_ = false;  // OnUpdate writes it, once for all files that arrive together
}

// Writes the file anew. If this fails, the file stays unchanged.
void KeptWalk::WriteAll() {
  const std::string lines = Lines();
  std::error_code ignored;
  if (lines.empty()) std::filesystem::remove(file_, ignored);
  isWritten_ |= lines.empty() || engine::WriteFile(file_, lines);
}

std::string KeptWalk::Lines() const {
  std::string lines;
  const auto add = [&](const Points& points) {
    for (const Point& point : points) lines += LineOf(point);
  };
  for (const Points* points : {&late_, &fresh_, &unlaid_}) add(*points);
  std::ranges::for_each(unseen_, add);
  for (const Result& result : unread_) lines += LineOf(result);
  if (isResultAwaited_) lines += LineOf(result_);
  return lines;
}

void KeptWalk::KeepNewest(std::size_t count) {
  std::ranges::sort(unseen_, {}, [](const Points& walk) { return walk.back().timestamp; });
  if (unseen_.size() > count) EndShowing(unseen_.size() - count);
}

void KeptWalk::GoOnFromEnd() {
  if (unseen_.empty()) return;
  const Point& end = unseen_.back().back();
  engine::Services::Current().location->GoOnFrom({end.lat, end.lng},
                                                 static_cast<std::int64_t>(end.timestamp));
  reportAt_ = engine::RealTime() + kSomePositions;
}

void KeptWalk::EndShowing(std::size_t count) {
  unseen_.erase(unseen_.begin(), unseen_.begin() + std::min(std::ssize(unseen_), std::ptrdiff_t(count)));
  if (unseen_.empty()) map_.city->states().ShowPaint();
  shownAt_ = engine::GameTime();
  WriteAll();
}

void KeptWalk::OnDestroy() {
  if (!isWritten_) left_[file_] = Lines();
  WriteLeft();
}

bool KeptWalk::WriteLeft() {
  std::erase_if(left_, [](const auto& left) { return engine::WriteFile(left.first, left.second); });
  return left_.empty();
}

// ---- Sending

// What was kept is sent soon, so that the server knows whether the player is on a ride, but not before the
// first blocks were visited, whose boxes open on the map.
void KeptWalk::SetListening(bool listening) {
  if (!listening) {
    tellsFrom_ = kNever;
  } else if (tellsFrom_ == kNever) {
    reportAt_ = tellsFrom_ = engine::RealTime() + kSomePositions;
  }
}

bool KeptWalk::IsTelling() const { return engine::RealTime() >= tellsFrom_; }

void KeptWalk::OnUpdate() {
  constexpr double kBetweenWritings = 1;  // seconds
  if (!CityBlockManager::isGameOn()) return;
  Open();
  Follow();
  LayAbroad();
  if (!isWritten_ && engine::RealTime() >= nextWriting_ && !engine::FullFolders::Has(file_.parent_path())) {
    nextWriting_ = engine::RealTime() + kBetweenWritings;
    WriteAll();
  }
  GoOn();
  TellDelay();
  ForgetRead();
}

void KeptWalk::Tell() {
  if (!reportAt_) reportAt_ = engine::RealTime();
  GoOn();
}

void KeptWalk::GoOn() {
  const double now = engine::RealTime();
  if (isSending_ || now < nextAttempt_) return;
  if (!late_.empty()) return Send(late_);
  if (!reportAt_ || now < *reportAt_) return;
  if (IsTelling() && !fresh_.empty()) return Send(fresh_);
  reportAt_.reset();
  // The player waits for the report on a late walk, so it is requested until it comes.
  if (isReportDue_) reportAt_ = now + kPause;
  onTold.Raise();
}

// Sends the next points, up to the first one that isn't later than the point before it, as happens if two
// recordings of the same trip were added. The server's answer names the last point it has read by its time,
// so no time may occur twice in a request. If only the answer was lost, the same request gets it again.
void KeptWalk::Send(Points& points) {
  isSending_ = true;
  if (part_.of != &points) {
    std::ptrdiff_t count = 1;
    while (count < std::min(std::ssize(points), kMostSent) &&
           points.begin()[count - 1].timestamp < points.begin()[count].timestamp)
      ++count;
    part_ = {&points, count, framework::Sha256(result_.part + std::to_string(points[0].timestamp))};
  }
  // With the last positions, the server also counts what had to wait for them. The answer to the report may
  // be lost.
  const bool isAll = part_.count == std::ssize(late_) + (IsTelling() ? std::ssize(fresh_) : 0);
  std::make_shared<network::services::Block::BgVisit>()->PutBgVisit(
      {points.begin(), points.begin() + part_.count},
      WhileAlive(*this, [this](const auto& reply) { OnSent(reply); }),
      WhileAlive(*this, [this] { OnFailure(); }), part_.id, isAll);
}

void KeptWalk::OnSent(const network::records::Block::BackGroundVisitResponse& reply) {
  const Part part = std::exchange(part_, {});
  result_.part = part.id;
  Points& points = *part.of;
  const auto sent = points.begin() + part.count;
  const auto last = std::ranges::find(points.begin(), sent, reply.lastProcessedTimestamp, &Point::timestamp);
  if (last == sent) return OnFailure();  // no position was accepted; tries again after a pause
  std::for_each(points.begin(), last + 1, [this](const Point& point) {
    if (!point.foreground) AddUnseen(point);
  });
  HoldPaint(reply.reservedBlockIds);
  points.erase(points.begin(), last + 1);
  isSending_ = false;
  const bool hasFailed = std::exchange(isFailureLogged_, false);
  Result result{static_cast<int>(reply.reservedBlockIds.size()), 0, 0, reply.boxes, reply.blockBonuses};
  if (&points == &late_) {
    result.waiting = reply.waiting;
    result.metres = reply.metres;
    Collect(result);
    if (!late_.empty()) return;  // a long walk stays in the file until all of it is sent
    isReportDue_ = true;
    reportAt_ = engine::RealTime();
  } else if (isReportDue_) {  // the server counts the rest of a late walk with these positions
    Collect(result);
  } else {
    game_.announces().EnqueueBlockBonus(result.bonuses);
    // The end of a recorded walk may count this late.
    if (auto* log = ui::InformationLogManager::instance(); log && result.boxes > 0)
      log->AddSentBoxes(result.boxes);
    if (result.painted > 0 || hasFailed) ShowPaints();  // the lost answer may have told of blocks
  }
  WriteAll();  // also before a walk that was added meanwhile, because its ids follow from this one
}

void KeptWalk::Collect(const Result& more) {
  result_.painted += more.painted;
  result_.waiting += more.waiting;
  result_.metres += more.metres;
  result_.boxes += more.boxes;
  result_.bonuses.insert(result_.bonuses.end(), more.bonuses.begin(), more.bonuses.end());
}

void KeptWalk::OnFailure() {
  isSending_ = false;
  nextAttempt_ = engine::RealTime() + kPause;
  if (!std::exchange(isFailureLogged_, true)) spdlog::info("the walk is kept until the server takes it");
}

// Updates the map, and reads all of the player's values again, because the walk may have brought more than
// painted blocks.
void KeptWalk::ShowPaints() {
  map_.city->states().Refresh();
  game_.outdated() = state::Outdated::All();
  game_.GetPlayerPackage(nullptr);
  game_.blockPaints().onOutdated.Raise();
}

// Tells the player that a long recording is still being counted. Trouble with the server has a separate
// notice.
void KeptWalk::TellDelay() {
  constexpr double kMoment = 2;  // seconds before the notice appears
  const auto isCounting = [this] { return !late_.empty() && !isFailureLogged_; };
  if (!isCounting()) return delayAt_.reset();
  const double now = engine::RealTime();
  if (!delayAt_) delayAt_ = now + kMoment;
  auto* log = ui::InformationLogManager::instance();
  if (now < *delayAt_ || log == nullptr || ui::Dialog::IsAnyOpen()) return;
  delayAt_ = kNever;
  isResultAwaited_ = true;
  isWritten_ = false;  // from now on, the file also contains what the walk has brought
  log->AddWalkCounting([self = engine::Ref(*this), isCounting] { return self && isCounting(); });
}

// Adds a position to the walk before it, unless another recording begins there. What was counted before may
// already be on the map.
void KeptWalk::AddUnseen(const Point& point) {
  constexpr std::uint64_t kHour = 60 * 60 * 1000;  // milliseconds
  const bool isFirst = std::exchange(isCounted_, false) || unseen_.empty();
  const std::uint64_t last = isFirst ? 0 : unseen_.back().back().timestamp;
  if (point.timestamp <= last || point.timestamp > last + kHour) unseen_.emplace_back();
  unseen_.back().push_back(point);
}

// Lets the blocks of a recorded walk wait for their colour until the map shows it.
void KeptWalk::HoldPaint(const std::vector<std::string>& painted) {
  if (!unseen_.empty()) map_.city->states().HoldPaint(painted);
}

void KeptWalk::OnCounted(const std::vector<std::string>& painted) {
  HoldPaint(painted);
  if (isReportDue_) result_.painted += static_cast<int>(painted.size());
  const bool isAll = isReportDue_ && late_.empty();  // another walk may have been added since
  if (isAll) {  // first of all, the player reads what the walk has brought
    isReportDue_ = false;
    isCounted_ = true;
    reportAt_ = engine::RealTime() + kSomePositions;  // the player may be elsewhere than in the last run
    result_.waiting > 0 ? CountLeftOver() : TellArrival(0);
    WriteAll();
  }
  if (isAll || !painted.empty()) ShowPaints();  // also after a ride, because its blocks glow
}

// Counts the blocks that late rides have left over: as many as the shop counts, with those of earlier rides.
void KeptWalk::CountLeftOver() {
  std::make_shared<network::services::Block::ReservedCount>()->Get(
      WhileAlive(*this, [this](const auto& left) {
        // Another walk may have been added since, or told together with this one.
        if (!isReporting() && result_.waiting > 0) TellArrival(left.count);
      }));
}

// Reports the result of a late walk. The last steps before the game was closed aren't worth a notice. A walk
// that the player is waiting for gets a single notice when all of it has been processed. `leftOver`: blocks
// of rides that can still be painted.
void KeptWalk::TellArrival(int leftOver) {
  constexpr int kFewSteps = 100;      // metres; shorter walks aren't reported
  constexpr double kLongest = 120;    // seconds
  constexpr double kLastPicture = 3;  // seconds
  if (isResultAwaited_) unread_.push_back(result_);
  const auto [painted, waiting, metres, boxes, bonuses, part] = std::exchange(result_, {});
  const bool isAwaited = unlaid_.empty() && std::exchange(isResultAwaited_, false);
  if (auto* log = ui::InformationLogManager::instance()) {
    const bool isNews = painted > 0 || metres > (isAwaited ? 0 : kFewSteps);
    // The player wants to read it while the map shows the walk, which may have to wait for its turn, and
    // below the last picture.
    const auto isShown = [self = engine::Ref(*this), until = engine::RealTime() + kLongest] {
      return self && engine::RealTime() < until &&
             (!self->unseen().empty() || engine::GameTime() < self->shownAt_ + kLastPicture);
    };
    if (isNews) log->AddBackgroundVisitedCount(painted, metres > 0 ? DistanceText(metres) : "", isShown);
    if (boxes > 0) log->AddSentBoxes(boxes);
    if (leftOver > 0) log->AddWaitingBlocks(leftOver);
    if (isAwaited && !isNews && leftOver <= 0) log->AddNothingNew();
  }
  game_.announces().EnqueueBlockBonus(bonuses);
}

// Removes results from the disk once the player has read them, and the areas that are complete now have been
// celebrated. Until then, another screen or a window may hide both.
void KeptWalk::ForgetRead() {
  const auto* log = ui::InformationLogManager::instance();
  if (unread_.empty() || log == nullptr || log->m_NoticeLogManager.IsUrgent()) return;
  if (game_.announces().ExistsBlockBonus()) return;
  unread_.clear();
  WriteAll();
}

}  // namespace field
