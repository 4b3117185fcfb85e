#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "field/city/block_schedule.h"
#include "field/city/city_block_updater.h"
#include "field/city/city_game.h"
#include "field/city/tile_lattice.h"
#include "field/queues/request_queue.h"
#include "framework/objects/call.h"

namespace App::Field::Maps {

// Owns every loaded city block, the finest of the map, and keeps it in step with the server: visits what the
// player passes, paints what is tapped, and shows what the server answers. The pool of its base holds the
// builders, one for a block and tile. The parts of its work stand in files of their own:
//   city_block_manager.cpp  tiles and blocks      city_block_states.cpp  what a state of the server means
//   city_block_visits.cpp   the player's circle   city_block_taps.cpp    taps, remote paint, selection
//   city_block_replies.cpp  replies of actions    city_block_display.cpp colours, marks, visibility
class CityBlockManager : public BlockManager<CityBlockManager, CityBlockBuilder> {
 public:
  using Ids = std::vector<std::string>;

  // Filled at start-up, for the whole run of the app.
  static inline std::shared_ptr<CityGame> game;
  // While the game is off, nothing on the map visits, taps or sends.
  static bool isGameOn() { return game != nullptr && game->enableGame(); }
  // Where the centre of a tile lies in the world; from the map manager.
  static inline std::function<glm::vec3(const glm::ivec3& tileCoord)> tileCentre;

  // -- Tiles. Their places, spots and notes belong to others, who hear of them here. One that several ask for
  // stays until the last of them has let it go.
  void ApplyGeoTile(const std::shared_ptr<const Mapgeo::TileData>& response, const glm::ivec3& tileCoord);
  void DestroyGeoTile(const glm::ivec3& tileCoord);
  engine::Event<const Mapgeo::TileData&, const glm::ivec3&> onTileApplied;
  engine::Event<const glm::ivec3&> onTileDestroyed;

  // -- Blocks
  CityBlock* GetBlock(const std::string& uniqId) const;  // none while it isn't loaded
  std::size_t workCount() const { return m_WorkDictionary.size(); }
  template <class F>
  void ForEachBlock(F&& visit) const {
    for (const auto& [id, work] : m_WorkDictionary) visit(*work.block);
  }
  // Reads states anew.
  void Refresh();
  void Refresh(const Ids& uniqIds);
  // Blocks that came new, or have to be read anew, still wait for their state.
  bool isUpdateBusy() const;

  // -- The player's circle
  // Once a frame, before the manager's own update: finds the blocks in the circle and visits those that are
  // due.
  void CheckInArea(const glm::vec3& playerPosition, float playerCircleRadius);
  void CheckInAreaNoVisit(const glm::vec3& playerPosition, float playerCircleRadius);
  bool IsInCircle(const std::string& uniqId) const { return m_StayArea.contains(uniqId); }
  bool Overlaps(const std::string& uniqId, const glm::vec3& playerPosition, float playerCircleRadius) const;
  // The blocks that a range paint would open; none while it can't begin.
  std::optional<Ids> CheckWow(const glm::vec3& playerPosition, float playerCircleRadius);
  using OnWow = std::function<void(float radius, const std::optional<Network::Entity::Block::UseWowResult>&)>;
  void UseHappy(float playerCircleRadius, Network::Entity::Block::UseWowType useWowType, OnWow onSuccess);
  void BuyGacha(std::function<void(const Network::Entity::Block::StateRandomResponse&)> onSuccess,
                std::function<void()> onFailure);

  // -- Taps and remote paint
  engine::Event<const std::string&, const glm::vec3&> onPointerClick, onPointerLongClick;
  engine::Event<const std::string&> onFailureRemote;
  // The blocks that a tap with this radius opens.
  Ids GetBlockIdListOfTap(const glm::vec3& circlePosition, float circleRadius);
  bool IsTapped(const std::string& uniqId) const;
  // The loaded block under a point; empty for none.
  std::string GetBlockIdOfTap(const glm::vec3& circlePosition, float circleRadius);
  void Tap(const Ids& uniqIds, const glm::vec3& position, const std::string& blockId);
  // A tap on one block that the player has reached.
  void VisitedState(const std::string& uniqId, const glm::vec3& position);
  void RemoteState(const std::string& uniqId, const glm::vec3& position);
  bool IsVisited(const std::string& uniqId, bool isCircleRange) const;
  bool IsRemoteTapTarget(const std::string& uniqId) const;
  int GetRemoteRequiredQmp(const std::string& uniqId) const;
  int GetRemoteRequiredChargeCount(const std::string& uniqId) const;
  bool remoteMode() const { return m_RemoteMode; }
  void SetRemoteMode(bool value);
  int localPaintCount = 0, remotePaintCount = 0;  // since somebody set them to 0
  void ResertPaintCount() { localPaintCount = remotePaintCount = 0; }
  // Applies paints that came with a purchase.
  void SetPaintReservedSuccessResult(const std::string& stateChangesJson);

  // -- Look
  struct Environment {
    glm::vec4 ground{1}, edge{1}, paintedEdge{1}, harvestedEdge{1};
  };
  void SetEnvironmentColor(const Environment& environment);
  // By zoom: the blocks with their harvest overlays, and the props on them. Hidden blocks are still visited.
  void SetVisible(bool harvest, bool prop);
  void UpdateAllMinimumMark();
  // Screens that show something close up hide what stands around it.
  void StoreInvisible(const glm::vec3& circlePosition, float circleRadius);
  void RestoreVisible();
  // The block of an opened box stays out of play while its reward is shown.
  void ReleaseCriterionBoxRewardConnect(const std::string& uniqId);

  void OnStart() override;
  void OnUpdate() override;

 protected:
  int GetDeactiveBlockCapacity() const override { return 256; }
  std::string GetName() const override { return "CityBlock"; }
  void OnCreateSingleton() override;
  void OnDestroySingleton() override;

 private:
  using State = Network::Entity::Block::State;
  using StateResponse = Network::Entity::Block::StateResponse;
  using Changings = CityBlockUpdater::Changings;

  struct Work {
    std::unique_ptr<CityBlock> block;
    int referenceCounter = 0;  // loaded tiles that hold a part of it
    int blockCount = 0;        // most ids in a request that asks for it; 0: no limit
  };
  struct Tile {
    int holders = 1;
    Ids ids;
    std::unique_ptr<TileLattice> lattice;
  };
  struct TileLess {
    bool operator()(const glm::ivec3& a, const glm::ivec3& b) const {
      return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z);
    }
  };

  static std::int64_t Now();  // seconds of the server's clock
  const std::vector<CityBlock*>& BlocksNear(const glm::vec3& position, float radius);
  void AddBuilder(CityBlock& block, std::shared_ptr<const Mapgeo::TileBlock> tileBlock,
                  const glm::ivec3& tileCoord, Tile& tile);
  void OnBuilded(CityBlock& block, CityBlockBuilder& builder);
  void ReleaseBuilder(CityBlock& block, const glm::ivec3& tileCoord);

  // States
  void OnStateChangedCommon(const StateResponse& state, bool fromMaster);
  void OnStateGet(const StateResponse& state);
  void SetState(const State& state, bool tap, bool fromMaster, bool connectState);
  void SetUnpainted(CityBlock& block, const State& state, bool tap);
  void SetPainted(CityBlock& block, const State& state, bool tap);
  void SetFixtureDefault(CityBlock& block, bool tap);
  void OfferNeighbours(const CityBlock& painted);
  void OfferRemoteTap(const std::string& uniqId);
  void UpdateRemoteTap(CityBlock& block, bool fromMaster);
  void SettleWaiting(const std::string& uniqId, bool painted);
  void OnHarvestable(const std::string& uniqId, int fixtureId);
  void OnVisitReset(const std::string& uniqId, int fixtureId);
  void ShowExpired(CityBlock& block, const App::Data::BlockFixtures& fixture);

  // Replies
  void ApplyChangings(const Changings& changings, const Ids& sent, bool count);
  void OnStateChangedFailure(const Ids& uniqIds);
  void ReadAgain(const Ids& uniqIds);
  void SetBlockPercents(const std::vector<Network::Entity::Block::BlockPercentResult>& blockPercents);

  // Once a frame
  void UpdateInArea();
  void UpdateSelected(const std::string& uniqId);
  void UpdateRenderer(float deltaTime);
  bool IsLeftOver(const CityBlock& block) const;
  void UpdateMinimumMark(CityBlock& block);
  void UpdateMinimumMarkByEfficacy();
  void SetVisibleOfBattle(const std::string& uniqId, bool visible);
  void OnResetPosition();
  void Connect(CityBlock& block, const glm::vec3& position);

  std::unordered_map<std::string, Work> m_WorkDictionary;
  std::map<glm::ivec3, Tile, TileLess> m_Tiles;
  std::vector<CityBlock*> m_Near;  // kept for its memory

  BlockSchedule m_HarvestSchedule{
      [this](const std::string& id, int fixtureId) { OnHarvestable(id, fixtureId); }};
  BlockSchedule m_VisitResetSchedule{
      [this](const std::string& id, int fixtureId) { OnVisitReset(id, fixtureId); }};
  // First states of new blocks; states read anew; states of blocks beyond the loaded tiles.
  std::unique_ptr<ListLimitWork<std::string, StateResponse>> m_StateUpdateListWork, m_StateGetListWork;
  std::unique_ptr<ListReturnWork<std::string, StateResponse>> m_StateUpdateFromMasterListWork;
  // Unpainted blocks that wait to learn whether a neighbour is painted, by that neighbour.
  std::unordered_map<std::string, std::unordered_set<std::string>> m_NeighboringCheckDictionary;

  std::unordered_set<std::string> m_CheckInArea, m_StayArea;
  std::unordered_set<std::string> m_SelectedUniqIdsRefresh;  // their overlay is decided in the next frame
  std::unordered_set<std::string> m_RefusedIds;              // not visited again before they leave the circle
  std::unordered_set<std::string> m_BlockInvisibleHashSet;
  OnWow m_OnSuccessWow;  // while a range paint is under way

  Environment m_Environment;
  CityBlockUpdateParameters m_UpdateParameters;
  float m_BlinkElapsedTime = 0, m_VisitedRadian = 0;
  bool m_BlocksVisible = true, m_HarvestVisible = false, m_PropVisible = false, m_RemoteMode = false,
       m_DispMinimumMark = false;
  bool m_SectionBlockUpdate = false;  // a box waits to hear of its section
};

}  // namespace App::Field::Maps
