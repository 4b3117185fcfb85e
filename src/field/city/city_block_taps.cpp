// Taps on the map, painting from afar, and the overlay that shows what can be acted on.

#include <cmath>
#include <glm/geometric.hpp>

#include "field/city/city_block_manager.h"
#include "field/world/map_location_observer.h"
#include "tiles/convert.h"

namespace App::Field::Maps {

namespace {

constexpr int kStaysTappable = 2;  // type of a fixture
constexpr glm::vec4 kHarvestColor(.941f, 1, .3764706f, .8784314f);
constexpr glm::vec4 kRemoteColor(.36f, .82f, .95f, .753f);
constexpr glm::vec4 kSelectedColor(.533f, .816f, 1, .753f);

engine::GeoPoint LocationOf(const glm::vec3& position) {
  return Convert::WorldPositionToLocation(MapLocationObserver::instance()->centerLocation(), position);
}

bool IsTappableSquare(const CityBlock& block) {
  return block.visited() && block.GetFixture() != nullptr && block.GetFixture()->type == kStaysTappable;
}

}  // namespace

CityBlockManager::Ids CityBlockManager::GetBlockIdListOfTap(const glm::vec3& circlePosition,
                                                            float circleRadius) {
  Ids ids;
  for (const CityBlock* block : BlocksNear(circlePosition, circleRadius)) {
    if (!block->isCanCommunicate() || !block->isTapTarget()) continue;
    if (block->isHarvestable() && !game->harvestEnabled()) continue;
    if (Maps::IsInCircle(*block, circlePosition, circleRadius)) ids.push_back(block->uniqId());
  }
  return ids;
}

std::string CityBlockManager::GetBlockIdOfTap(const glm::vec3& circlePosition, float circleRadius) {
  const CityBlock* nearest = nullptr;
  float least = 0;
  for (const CityBlock* block : BlocksNear(circlePosition, circleRadius)) {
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
void CityBlockManager::Connect(CityBlock& block, const glm::vec3& position) {
  block.clickedPosition = position;
  block.popupPosition = block.position();
  block.SetConnecting(true);
  block.SetBoundaryParameters();
}

void CityBlockManager::Tap(const Ids& uniqIds, const glm::vec3& position, const std::string& blockId) {
  if (!isGameOn()) return;
  for (const std::string& id : uniqIds) {
    if (CityBlock* block = GetBlock(id)) Connect(*block, position);
  }
  if (CityBlock* block = GetBlock(blockId)) block->popupPosition = block->clickedPosition;
  if (uniqIds.empty()) return;
  using Fwk::Core::WhileAlive;
  CityBlockUpdater::Tap(uniqIds, LocationOf(position),
                        WhileAlive(*this, [this](const Changings& changings,
                                                 const Ids& ids) { ApplyChangings(changings, ids, true); }),
                        WhileAlive(*this, [this](const Ids& ids) { ReadAgain(ids); }));
}

void CityBlockManager::VisitedState(const std::string& uniqId, const glm::vec3& position) {
  const CityBlock* block = GetBlock(uniqId);
  if (block == nullptr || !block->isCanCommunicate() || !block->isTapTarget()) return;
  if (block->painted() && !IsTappableSquare(*block)) return;
  Tap({uniqId}, position, {});
}

void CityBlockManager::RemoteState(const std::string& uniqId, const glm::vec3& position) {
  CityBlock* block = GetBlock(uniqId);
  if (!isGameOn() || block == nullptr || !block->isCanCommunicate() || !block->selected()) return;
  Connect(*block, position);
  using Fwk::Core::WhileAlive;
  CityBlockUpdater::RemoteState(
      {uniqId},
      WhileAlive(*this, [this](const Changings& changings,
                               const Ids& ids) { ApplyChangings(changings, ids, true); }),
      WhileAlive(*this, [this](const Ids& ids) { ReadAgain(ids); }),
      WhileAlive(*this, [this](const Ids& ids) {
        for (const std::string& id : ids) {
          if (CityBlock* refused = GetBlock(id)) refused->SetConnecting(false);
          onFailureRemote.Raise(id);
        }
        game->LogRemoteShortageQmp();
      }));
}

// ---- Questions about a block

bool CityBlockManager::IsTapped(const std::string& uniqId) const {
  const CityBlock* block = GetBlock(uniqId);
  return block != nullptr && block->clickedPosition != glm::vec3(0);
}

bool CityBlockManager::IsVisited(const std::string& uniqId, bool isCircleRange) const {
  const CityBlock* block = GetBlock(uniqId);
  if (block == nullptr || !block->isCanCommunicate()) return false;
  return block->painted() ? IsTappableSquare(*block) : block->visited() || isCircleRange;
}

bool CityBlockManager::IsRemoteTapTarget(const std::string& uniqId) const {
  const CityBlock* block = GetBlock(uniqId);
  return block != nullptr && block->isCanCommunicate() && block->selected();
}

int CityBlockManager::GetRemoteRequiredQmp(const std::string& uniqId) const {
  const CityBlock* block = GetBlock(uniqId);
  return block != nullptr ? block->remoteRequired.qmp : 0;
}

int CityBlockManager::GetRemoteRequiredChargeCount(const std::string& uniqId) const {
  const int missing = GetRemoteRequiredQmp(uniqId) - game->qmp();
  if (missing < 1 || game->maxQmp() < 1) return 0;
  return static_cast<int>(std::ceil(static_cast<float>(missing) / static_cast<float>(game->maxQmp())));
}

// ---- Selection

void CityBlockManager::SetRemoteMode(bool value) {
  m_RemoteMode = value;
  for (const auto& [id, work] : m_WorkDictionary) {
    work.block->SetRemoteModeParameters(value);
    m_SelectedUniqIdsRefresh.insert(id);
  }
}

void CityBlockManager::UpdateSelected(const std::string& uniqId) {
  CityBlock* block = GetBlock(uniqId);
  if (block == nullptr) return;
  if (m_RemoteMode) {
    const bool target = block->remoteTapEnabled() || IsLeftOver(*block);
    block->SetSelected(target, target, kRemoteColor);
  } else if (m_HarvestVisible && block->isHarvestable()) {
    block->SetSelected(game->harvestEnabled(), game->harvestEnabled(), kHarvestColor);
  } else {
    const bool inCircle = m_StayArea.contains(uniqId);
    block->SetSelected(inCircle, inCircle && !block->painted(), kSelectedColor);
  }
}

}  // namespace App::Field::Maps
