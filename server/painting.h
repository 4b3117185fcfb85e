#pragma once

#include <string>
#include <vector>

#include "server/call.h"
#include "server/treasure.h"

namespace server {

// One block as a player has left it. Times in Unix seconds, 0 for never.
struct BlockState {
  enum Number { kBlank = 0, kVisited = 1, kPainted = 2 };  // a visit ends after a day
  int64_t number = kBlank, fixture = 0, visited = 0, harvested = 0;
};

BlockState LoadBlock(Call& call, const std::string& id);
// Whether walking there at that time changes anything: once a day, and again when a field has grown anew.
bool IsVisitDue(Call& call, const std::string& id, int64_t time);

// The experience that a block holds, and the walking points that it takes from afar.
int64_t ExperienceOf(const town::BlockFacts& block);
int64_t PriceOf(const town::BlockFacts& block);

// To walk is to reach a block on one's feet. To pass is to come by on a ride, which only visits it. To paint
// is what auto paint and batches do without a walk; to reap, to harvest what was ripe as well.
enum class Touch { Walk, Pass, Paint, Reap, Tap, Remote };
// What painting brings of the experience that a block holds: all where one's feet have been, a tenth
// elsewhere. Else nobody would have to walk.
int64_t Earned(int64_t whole, bool isWalked);
// What the circle does at that time.
Touch TouchOf(Call& call, bool isRide, int64_t time);

// What one request does to its blocks, and the reply that tells of it. What the reply doesn't tell comes as
// presents.
class Painting {
 public:
  struct Tells {
    bool boxes = true, areas = true;  // what they held; that they are complete now
  };
  static constexpr Tells kNothing{false, false};
  explicit Painting(Call& call, Tells tells = {true, true});

  // Touches a block: true when that has painted it. Leaves out unknown ones, and refuses what can't be paid.
  // `time`: when the player was there, if that is told later.
  bool Apply(const std::string& id, Touch touch, int64_t time);
  bool Apply(const std::string& id, Touch touch) { return Apply(id, touch, call_.now); }

  // Tells of regions that are whole although no last block said so: they are made of fewer now.
  void CompleteRegions();

  // Credits the experience. `spent`: the walk stones of a range paint.
  json Finish(json rangePaint = nullptr, int64_t spent = 0);

  // The player's part of a reply, after Finish.
  static json PlayerUpdates(Call& call);

 private:
  void Paint(const town::BlockFacts& block, uint64_t draw, int64_t time, BlockState& state, json& result);
  void Complete(const town::RegionFacts& region);
  void Tap(BlockState& state, json& result);
  void Harvest(BlockState& state, json& result);
  int64_t Yield(uint64_t draw);

  Call& call_;
  const Tells tells_;
  json blocks_ = json::array(), bonuses_ = json::array();
  Treasure unseen_;
  int64_t paintExperience_ = 0, harvestExperience_ = 0, harvestedStones_ = 0;
};

}  // namespace server
