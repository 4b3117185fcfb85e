#pragma once

#include <cstdint>
#include <deque>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/random/random.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "network/records/blocks.h"

namespace state {
class GameWork;
}

namespace field {

struct Map;

// Keeps the player's positions until the server has answered them. They are on the disk all the time, so that
// nothing is lost however the game ends.
//
//   positions of this device ──► fresh ── with the next report ──► answered ──► forgotten
//   an earlier run, a file ────► late ─── immediately ───────────► answered ──► forgotten; the player reads
//                                  ▲                                  │         what they have brought
//              either, abroad ─► unlaid, until the player             └► unseen, if recorded by another
//                                has said whether that counts            device, until the map has shown them
//
// The server accepts a position that is sent twice, but counts it once. So what a recorded walk has brought
// is kept, too, until the player has read it and seen its celebrations. If the disk is full, everything waits
// in memory until it has room. Disabled until the player has a session.
class KeptWalk : public engine::Component {
 public:
  using Points = std::vector<network::records::Block::BackgroundVisitPoint>;

  KeptWalk(const Map& map, state::GameWork& game) : map_(map), game_(game) { SetEnabled(false); }

  // Sets whether the player's own positions are sent. Until the map is open, they are only kept, so that no
  // block is painted where nobody sees it.
  void SetListening(bool listening);

  // Adds a walk that another device has recorded. The player is informed about the result in any case.
  void Add(const Points& points);

  // Sends all kept positions to the server.
  void Tell();
  engine::Event<> onTold;  // raised when the server has all positions

  // Returns the walks that other devices have recorded and the map hasn't shown yet. It shows the first one
  // next. Their blocks wait for that with their colour.
  const std::deque<Points>& unseen() const { return unseen_; }
  // Whether more of it is on its way, or the result, of which the blocks that rides have left over come last.
  bool isCounting() const { return isReporting() || result_.waiting > 0; }
  bool isDelayed() const { return isFailureLogged_; }  // whether the server can't be reached
  void KeepNewest(std::size_t count);                  // sorts them by time, and forgets the others
  // Lets a player who steers with keys go on from the end of the last of them.
  void GoOnFromEnd();
  void EndShowing(std::size_t count);  // forgets the first ones

  // What late positions have brought.
  struct Result {
    int painted = 0, waiting = 0, metres = 0;  // blocks; blocks that a ride has left over; distance walked
    int boxes = 0;                             // opened ones, whose content went to the inbox
    std::vector<network::records::BlockBonus> bonuses;
    // Id of the last part that was answered. The id of the next one follows from it, so that a part whose
    // answer was lost has the same id after a restart, and gets the same answer.
    std::string part = engine::RandomGuid();
    BOOST_DESCRIBE_CLASS(Result, (), (painted, waiting, metres, boxes, bonuses, part), (), ())
  };

  // Called after a speed report: by then, the server has counted all of a late walk. `painted`: the blocks
  // that it has painted since its last answer.
  void OnCounted(const std::vector<std::string>& painted);

  bool isWritten() const { return isWritten_; }  // whether all kept positions are on the disk

  void OnUpdate() override;
  void OnDestroy() override;

  // Writes what didn't fit on the disk when the map was left. Returns false while some of it still doesn't.
  static bool WriteLeft();

 private:
  using Point = Points::value_type;

  bool isReporting() const { return !late_.empty() || isReportDue_; }
  bool IsTelling() const;
  void Open();
  void Follow();
  void AddLate(const Point& point);
  void Collect(const Result& more);
  void LayAbroad();
  void AskAbroad();
  void WriteAll();
  std::string Lines() const;
  void GoOn();
  void Send(Points& points);
  void OnSent(const network::records::Block::BackGroundVisitResponse& reply);
  void OnFailure();
  void TellDelay();
  void AddUnseen(const Point& point);
  void HoldPaint(const std::vector<std::string>& painted);
  void CountLeftOver();
  void TellArrival(int leftOver);
  void ForgetRead();
  void ShowPaints();

  static inline std::map<std::filesystem::path, std::string> left_;

  const Map& map_;
  state::GameWork& game_;
  std::filesystem::path file_;  // one file per player; empty before there is a player
  Points late_, fresh_, unlaid_;
  std::deque<Points> unseen_;
  struct Part {
    Points* of = nullptr;
    std::ptrdiff_t count = 0;
    std::string id;
  } part_;                   // what is sent until it is answered
  std::int64_t seenAt_ = 0;  // time of the last position, in Unix milliseconds
  double shownAt_ = 0;       // game time until which the map has shown recorded walks
  bool isWritten_ = true, isSending_ = false, isFailureLogged_ = false;
  bool hasAsked_ = false;     // whether the player has seen the question about walks abroad
  bool isReportDue_ = false;  // whether the server has all late positions, but hasn't reported on them yet
  bool isCounted_ = false;    // whether the server has counted all of `unseen_`
  // Whether the player has added a walk, or has read that it is being counted. Then the file contains its
  // result, too.
  bool isResultAwaited_ = false;
  double nextAttempt_ = 0, nextWriting_ = 0;
  double tellsFrom_ = 0;            // from when on the player's own positions are sent
  std::optional<double> reportAt_;  // when to send the player's own positions, and to request a report
  std::optional<double> delayAt_;   // when to tell the player that late positions take longer
  Result result_;                   // of the late positions that the server has answered so far
  std::vector<Result> unread_;      // told, but not read or not celebrated yet
};

}  // namespace field
