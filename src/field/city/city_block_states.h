#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/scene/event.h"
#include "field/city/block_schedule.h"
#include "field/queues/request_queue.h"
#include "network/records/blocks.h"

namespace masterdata {
struct BlockFixtures;
}
namespace state {
class Game;
}

namespace field {

class CityBlock;
class CityBlockManager;
class CityBlockSelection;

// Requests the states of the blocks from the server and applies them: flags, look, timers, and which
// neighbours can be painted from afar.
//
//   blank ── visit ──► visited ── a day ──► blank
//     └───── paint ──► painted for good; a harvest field yields on a visit, then grows for some hours
class CityBlockStates {
 public:
  using Ids = std::vector<std::string>;
  using State = network::records::Block::State;
  using StateResponse = network::records::Block::StateResponse;

  CityBlockStates(CityBlockManager& blocks, CityBlockSelection& selection, const state::Game& game);

  // Reads the state of a block that has just been loaded.
  void ReadNew(CityBlock& block, int batchLimit);
  // Read the states of all loaded blocks, or of some, again.
  void Refresh();
  void Refresh(const Ids& uniqIds);
  // Reads the states of these blocks immediately, ahead of all other requests.
  void ReadAgain(const Ids& uniqIds, std::function<void()> onRead = nullptr);
  // Whether new or outdated blocks still wait for their state.
  bool isUpdateBusy() const;

  void SetState(const State& state, bool tap, bool fromMaster, bool connectState);
  // Returns the kind of ground that a block has in this state, or 0 if it is unpainted.
  int GroundOf(const State& state) const;
  // Raised when a block's state contains a hidden box. `isNew` means that the box wasn't there when the block
  // was loaded.
  engine::Event<const CityBlock&, int /*boxId*/, bool /*isNew*/> onBoxFound;
  engine::Event<const CityBlock&> onPainted;  // raised also when a painted block is read again
  engine::Event<> onVisited;                  // raised when a ride has visited a block without painting it

  // What a recorded walk has painted takes colour when the map shows the walk. Until then, these blocks look
  // unpainted, and aren't visited.
  void HoldPaint(const Ids& uniqIds);
  bool IsPaintHeld(const std::string& uniqId) const { return heldPaint_.contains(uniqId); }
  std::size_t heldPaints() const { return heldPaint_.size(); }
  // Shows the paint of a block, whose colour spreads `from` a point if there is one, or all of it at once.
  void ShowPaint(const std::string& uniqId, const std::optional<glm::vec3>& from = {});
  void ShowPaint();

  void Update();  // called once a frame

 private:
  using States = std::vector<StateResponse>;
  void Ask(const Ids& uniqIds, bool fromMaster, std::function<void(const States&)> onSuccess);
  void ReadFromMaster(const Ids& batch, Ids& handedBack);
  void OnStateChanged(const StateResponse& state, bool fromMaster);
  void OnStateGet(const StateResponse& state, bool isKnown);
  bool IsGrowing(const State& state, const masterdata::BlockFixtures& fixture) const;
  void SetUnpainted(CityBlock& block, const State& state, bool tap);
  void SetPainted(CityBlock& block, const State& state, bool tap);
  void SetDefaultFixture(CityBlock& block, bool tap);
  void OfferNeighbours(const CityBlock& painted);
  void OfferRemoteTap(const std::string& uniqId);
  void UpdateRemoteTap(CityBlock& block, bool fromMaster);
  void SettleWaiting(const std::string& uniqId, bool painted);
  void OnHarvestable(const std::string& uniqId, int fixtureId);
  void OnVisitReset(const std::string& uniqId, int fixtureId);
  void ShowExpired(CityBlock& block, const masterdata::BlockFixtures& fixture);

  CityBlockManager& blocks_;
  CityBlockSelection& selection_;
  const state::Game& game_;
  BlockSchedule harvestSchedule_{
      [this](const std::string& id, int fixtureId) { OnHarvestable(id, fixtureId); }};
  BlockSchedule visitResetSchedule_{
      [this](const std::string& id, int fixtureId) { OnVisitReset(id, fixtureId); }};
  // Queues for new blocks, for blocks outside the loaded tiles, and for blocks whose state is outdated.
  ListLimitWork<std::string, StateResponse> newBlocks_, farBlocks_;
  ListReturnWork<std::string, StateResponse> staleBlocks_;
  std::optional<bool> isHarvestEnabled_;  // whether the player's rank allows harvests; none without a player
  // Unpainted blocks that wait for the state of a neighbour, by the neighbour's id.
  std::unordered_map<std::string, std::unordered_set<std::string>> waitingFor_;
  std::unordered_map<std::string, std::optional<State>> heldPaint_;  // none until it has been read
};

}  // namespace field
