#pragma once

#include <string>
#include <unordered_set>
#include <vector>

namespace state {
class GameWork;
}
namespace network::records::Block {
struct BlockPercentResult;
struct StateChangingsResponse;
}  // namespace network::records::Block

namespace field {

class CityBlockManager;
class CityBlockSelection;
class CityBlockStates;

// Applies what the server answers to a visit, a tap or a paint: new states, rewards, and the player's new
// values.
class CityBlockReplies {
 public:
  using Ids = std::vector<std::string>;
  using Changings = network::records::Block::StateChangingsResponse;

  CityBlockReplies(CityBlockManager& blocks, CityBlockSelection& selection, CityBlockStates& states,
                   state::GameWork& game)
      : blocks_(blocks), selection_(selection), states_(states), game_(game) {}

  void ApplyChangings(const Changings& changings, const Ids& sent, bool count);
  void OnStateChangedFailure(const Ids& uniqIds);
  // Applies paints that came with a purchase.
  void ApplyBoughtPaints(const std::string& stateChangesJson);
  // Ends the wait of a block whose hidden box was opened. It can't be visited or tapped while the reward is
  // shown.
  void ReleaseCriterionBoxRewardConnect(const std::string& uniqId);

  // Whether the server has refused a visit to the block. It isn't visited again until it has left the
  // player's circle.
  bool IsRefused(const std::string& uniqId) const { return refusedIds_.contains(uniqId); }
  void Forgive(const std::string& uniqId) { refusedIds_.erase(uniqId); }

  int localPaintCount = 0, remotePaintCount = 0;  // paints since the last reset
  void ResetPaintCount() { localPaintCount = remotePaintCount = 0; }

 private:
  void SetBlockPercents(const std::vector<network::records::Block::BlockPercentResult>& blockPercents);

  CityBlockManager& blocks_;
  CityBlockSelection& selection_;
  CityBlockStates& states_;
  state::GameWork& game_;
  std::unordered_set<std::string> refusedIds_;
};

}  // namespace field
