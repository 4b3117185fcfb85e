#pragma once

#include <string>
#include <vector>

#include "server/call.h"
#include "server/treasure.h"

namespace server {

// The state of a block for one player. Times are in Unix seconds, 0 for never.
struct BlockState {
  enum Number { kBlank = 0, kVisited = 1, kPainted = 2 };  // the state "visited" lasts one day
  int64_t number = kBlank, fixture = 0, visited = 0, harvested = 0;
};

BlockState LoadBlock(Call& call, const std::string& id);
// Whether a visit to the block changes anything: once a day, and when a field has grown again.
bool IsVisitDue(Call& call, const std::string& id, int64_t time);

// Whether the block has a ripe field, and the player may still harvest today.
bool IsRipe(Call& call, const BlockState& state);

// The experience that a block yields, and its price in walking points from afar.
int64_t ExperienceOf(const town::BlockFacts& block);
int64_t PriceOf(const town::BlockFacts& block);

// How the player reaches a block. Walk: on foot. Pass: on a ride, which visits the block without painting it.
// Paint: by auto paint or batch paint, without a walk. Reap: like Paint, but also harvests ripe fields.
enum class Touch { Walk, Pass, Paint, Reap, Tap, Remote };
// Returns the share of a block's experience that painting yields: all of it where the player has walked, a
// tenth elsewhere, until the player walks there. Otherwise there would be no reason to walk.
int64_t Earned(int64_t whole, bool isWalked);
// Returns how the player touches the blocks on a walk or ride. A ride paints them only during auto paint.
Touch TouchOf(Call& call, bool isRide, int64_t time);

// Applies one request to its blocks and collects the reply. Results that aren't part of the reply arrive as
// presents.
class Painting {
 public:
  struct Tells {
    bool boxes = true, areas = true;  // whether the reply contains the content of boxes, and completed areas
  };
  static constexpr Tells kNothing{false, false};
  explicit Painting(Call& call, Tells tells = {true, true});

  // Touches a block, and returns whether that has painted it. Ignores unknown blocks, and refuses the request
  // if the player can't pay. `time` is when the player was there, which may be earlier than the request.
  bool Apply(const std::string& id, Touch touch, int64_t time);
  bool Apply(const std::string& id, Touch touch) { return Apply(id, touch, call_.now); }

  // Credits what is left of a block's experience, because the player has walked there.
  void Reach(const std::string& id);

  // Reports regions that became complete because an update of the map has removed their unpainted blocks.
  void CompleteRegions();

  // Credits the experience and returns the reply. `spent`: the price of the paint in walk stones.
  json Finish(int64_t spent = 0);
  // Returns the number of boxes whose content has arrived as presents, to be called after Finish.
  int64_t sentBoxes() const { return sentBoxes_; }

  // Returns the player's part of a reply, to be called after Finish.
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
  int64_t paintExperience_ = 0, harvestExperience_ = 0, harvestedStones_ = 0, sentBoxes_ = 0;
};

}  // namespace server
