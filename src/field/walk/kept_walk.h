#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "network/records/blocks.h"

namespace state {
class GameWork;
}

namespace field {

struct Map;

// Where the player was, until the server has answered it: on the disk from that moment on, so that nothing is
// lost however the game ends.
//
//   positions of this device ──► fresh ── with the next report ──► answered ──► forgotten
//   an earlier run, a file ────► late ─── at once ───────────────► answered ──► forgotten; the player reads
//                                  ▲                                            what they have brought
//              either, abroad ─► unlaid, until the player has said whether that counts
//
// The server bears to hear of a position twice. Where the disk is full, all of them wait in memory until it
// has room. Off until the map is played.
class KeptWalk : public engine::Component {
 public:
  using Points = std::vector<network::records::Block::BackgroundVisitPoint>;

  KeptWalk(const Map& map, state::GameWork& game) : map_(map), game_(game) { SetEnabled(false); }

  // A walk that another device has recorded. The player hears of it in any case.
  void Add(const Points& points);

  // Tells the server of all there is.
  void Tell();
  engine::Event<> onTold;  // it knows all by now

  // Blocks that the server has painted by itself, and what else came with them.
  void ShowPaints();

  bool isWritten() const { return isWritten_; }  // all of it is on the disk

  void OnUpdate() override;
  void OnDestroy() override;

  // Writes what had no room when the map was left. False while some of it still has none.
  static bool WriteLeft();

 private:
  using Point = Points::value_type;

  void Open();
  void Follow();
  void AddLate(const Point& point);
  void LayAbroad();
  void AskAbroad();
  void WriteAll();
  std::string Lines() const;
  void GoOn();
  void Send(Points& points);
  void OnSent(Points& points, std::ptrdiff_t count,
              const network::records::Block::BackGroundVisitResponse& reply);
  void OnFailure();
  void TellDelay();
  void TellArrival();

  static inline std::map<std::filesystem::path, std::string> left_;

  const Map& map_;
  state::GameWork& game_;
  std::filesystem::path file_;  // the player's own; none before there is a player
  Points late_, fresh_, unlaid_;
  std::int64_t seenAt_ = 0;  // when the device told of the last one, in Unix milliseconds
  bool isWritten_ = true, isDue_ = false, isSending_ = false, isFailureLogged_ = false;
  bool isAwaited_ = false;  // the player has handed something in, or has read that it is being counted
  double nextAttempt_ = 0, nextWriting_ = 0;
  std::optional<double> delayAt_;               // when the player is to hear that what came late takes longer
  int painted_ = 0, waiting_ = 0, metres_ = 0;  // by what came late, not yet told
  std::vector<network::records::BlockBonus> bonuses_;
};

}  // namespace field
