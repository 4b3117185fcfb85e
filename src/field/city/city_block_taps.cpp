#include "field/city/city_block_taps.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_updater.h"
#include "field/city/city_game.h"
#include "field/city/tile_lattice.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "tiles/convert.h"

namespace field {

namespace {

constexpr int kStaysTappable = 2;  // type of a fixture

engine::GeoPoint LocationOf(const glm::vec3& position) {
  return tiles::Convert::WorldPositionToLocation(MapLocationObserver::instance()->centerLocation(), position);
}

bool IsTappableSquare(const CityBlock& block) {
  return block.visited() && block.GetFixture() != nullptr && block.GetFixture()->type == kStaysTappable;
}

}  // namespace

CityBlockTaps::Ids CityBlockTaps::GetBlockIdListOfTap(const glm::vec3& circlePosition, float circleRadius) {
  Ids ids;
  for (const CityBlock* block : m_Blocks.BlocksNear(circlePosition, circleRadius)) {
    if (!block->isCanCommunicate() || !block->isTapTarget()) continue;
    if (block->isHarvestable() && !CityBlockManager::game->harvestEnabled()) continue;
    if (IsInCircle(*block, circlePosition, circleRadius)) ids.push_back(block->uniqId());
  }
  return ids;
}

std::string CityBlockTaps::GetBlockIdOfTap(const glm::vec3& circlePosition, float circleRadius) {
  const CityBlock* nearest = nullptr;
  float least = 0;
  for (const CityBlock* block : m_Blocks.BlocksNear(circlePosition, circleRadius)) {
    const CityBlockBuilder* part = PartInCircle(*block, circlePosition, circleRadius);
    if (part == nullptr) continue;
    const glm::vec2 middle = (part->plan()->minVertex + part->plan()->maxVertex) * .5f;
    const glm::vec3 local = circlePosition - part->object().position();
    const float distance = glm::distance(middle, {local.x, local.z});
    if (nearest != nullptr && distance >= least) continue;
    nearest = block;
    least = distance;
  }
  return nearest != nullptr ? nearest->uniqId() : "";
}

// From here on the block is busy, and light rises around it.
void CityBlockTaps::Connect(CityBlock& block, const glm::vec3& position) {
  block.clickedPosition = position;
  block.popupPosition = block.position();
  block.SetConnecting(true);
  block.SetBoundaryParameters();
}

void CityBlockTaps::Tap(const Ids& uniqIds, const glm::vec3& position, const std::string& blockId) {
  if (!CityBlockManager::isGameOn()) return;
  for (const std::string& id : uniqIds) {
    if (CityBlock* block = m_Blocks.GetBlock(id)) Connect(*block, position);
  }
  if (CityBlock* block = m_Blocks.GetBlock(blockId)) block->popupPosition = block->clickedPosition;
  if (uniqIds.empty()) return;
  using framework::WhileAlive;
  CityBlockUpdater::Tap(
      uniqIds, LocationOf(position),
      WhileAlive(m_Blocks, [this](const CityBlockReplies::Changings& changings,
                                  const Ids& ids) { m_Replies.ApplyChangings(changings, ids, true); }),
      WhileAlive(m_Blocks, [this](const Ids& ids) { m_States.ReadAgain(ids); }));
}

void CityBlockTaps::VisitedState(const std::string& uniqId, const glm::vec3& position) {
  const CityBlock* block = m_Blocks.GetBlock(uniqId);
  if (block == nullptr || !block->isCanCommunicate() || !block->isTapTarget()) return;
  if (block->painted() && !IsTappableSquare(*block)) return;
  Tap({uniqId}, position, {});
}

void CityBlockTaps::RemoteState(const std::string& uniqId, const glm::vec3& position) {
  CityBlock* block = m_Blocks.GetBlock(uniqId);
  if (!CityBlockManager::isGameOn() || block == nullptr || !block->isCanCommunicate() || !block->selected())
    return;
  Connect(*block, position);
  using framework::WhileAlive;
  CityBlockUpdater::RemoteState(
      {uniqId},
      WhileAlive(m_Blocks, [this](const CityBlockReplies::Changings& changings,
                                  const Ids& ids) { m_Replies.ApplyChangings(changings, ids, true); }),
      WhileAlive(m_Blocks, [this](const Ids& ids) { m_States.ReadAgain(ids); }),
      WhileAlive(m_Blocks, [this](const Ids& ids) {
        for (const std::string& id : ids) {
          if (CityBlock* refused = m_Blocks.GetBlock(id)) refused->SetConnecting(false);
          onFailureRemote.Raise(id);
        }
        CityBlockManager::game->LogRemoteShortageWalkingPoints();
      }));
}

// ---- Questions about a block

bool CityBlockTaps::IsTapped(const std::string& uniqId) const {
  const CityBlock* block = m_Blocks.GetBlock(uniqId);
  return block != nullptr && block->clickedPosition != glm::vec3(0);
}

bool CityBlockTaps::IsVisited(const std::string& uniqId, bool isCircleRange) const {
  const CityBlock* block = m_Blocks.GetBlock(uniqId);
  if (block == nullptr || !block->isCanCommunicate()) return false;
  return block->painted() ? IsTappableSquare(*block) : block->visited() || isCircleRange;
}

bool CityBlockTaps::IsRemoteTapTarget(const std::string& uniqId) const {
  const CityBlock* block = m_Blocks.GetBlock(uniqId);
  return block != nullptr && block->isCanCommunicate() && block->selected();
}

int CityBlockTaps::GetRemoteRequiredWalkingPoints(const std::string& uniqId) const {
  const CityBlock* block = m_Blocks.GetBlock(uniqId);
  return block != nullptr ? block->remoteRequired.qmp : 0;
}

int CityBlockTaps::GetRemoteRequiredChargeCount(const std::string& uniqId) const {
  const int missing = GetRemoteRequiredWalkingPoints(uniqId) - CityBlockManager::game->qmp();
  if (missing < 1 || CityBlockManager::game->maxQmp() < 1) return 0;
  return static_cast<int>(
      std::ceil(static_cast<float>(missing) / static_cast<float>(CityBlockManager::game->maxQmp())));
}

}  // namespace field
