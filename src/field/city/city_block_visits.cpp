#include "field/city/city_block_visits.h"

#include <algorithm>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_updater.h"
#include "field/city/city_game.h"
#include "field/city/tile_lattice.h"
#include "framework/objects/call.h"

namespace field {

using network::records::Block::UseRangePaintType;

namespace {

constexpr int kHarvestField = 1;

bool IsLockedField(const CityBlock& block, const CityGame& game) {
  return !game.harvestEnabled() && block.GetFixture() != nullptr && block.GetFixture()->type == kHarvestField;
}

}  // namespace

void CityBlockVisits::CheckInArea(const glm::vec3& playerPosition, float playerCircleRadius) {
  if (!CityBlockManager::isGameOn()) return;
  Ids due;
  const bool autoPaint = CityBlockManager::game->isAutoPaint();
  for (CityBlock* block : m_Blocks.BlocksNear(playerPosition, playerCircleRadius)) {
    if (!IsInCircle(*block, playerPosition, playerCircleRadius)) continue;
    m_CheckInArea.insert(block->uniqId());
    if (!block->isCanCommunicate() || m_Replies.IsRefused(block->uniqId())) continue;
    // Auto paint comes to a visited block once, as the circle reaches it.
    const bool isDue = block->visited() ? autoPaint && !m_Selection.IsInCircle(block->uniqId()) &&
                                              block->isTappableOnServer()
                                        : !IsLockedField(*block, *CityBlockManager::game);
    if (!isDue) continue;
    block->SetConnecting(true);
    block->clickedPosition = block->GetPositionCloseToTapped(playerPosition);  // the paint spreads from there
    due.push_back(block->uniqId());
  }
  if (due.empty()) return;
  using framework::WhileAlive;
  CityBlockUpdater::Visited(
      due,
      WhileAlive(m_Blocks, [this](const CityBlockReplies::Changings& changings,
                                  const Ids& ids) { m_Replies.ApplyChangings(changings, ids, false); }),
      WhileAlive(m_Blocks, [this](const Ids& ids) { m_Replies.OnStateChangedFailure(ids); }));
}

void CityBlockVisits::CheckInAreaNoVisit(const glm::vec3& playerPosition, float playerCircleRadius) {
  for (const CityBlock* block : m_Blocks.BlocksNear(playerPosition, playerCircleRadius)) {
    if (!block->painted() && IsInCircle(*block, playerPosition, playerCircleRadius)) {
      m_CheckInArea.insert(block->uniqId());
    }
  }
}

void CityBlockVisits::Update() {
  for (const std::string& id : m_Selection.SetStayArea(std::exchange(m_CheckInArea, {}))) {
    m_Replies.Forgive(id);
  }
}

bool CityBlockVisits::Overlaps(const std::string& uniqId, const glm::vec3& playerPosition,
                               float playerCircleRadius) const {
  const CityBlock* block = m_Blocks.GetBlock(uniqId);
  return block != nullptr && IsInCircle(*block, playerPosition, playerCircleRadius);
}

std::optional<CityBlockVisits::Ids> CityBlockVisits::CheckRangePaint(const glm::vec3& playerPosition,
                                                                     float playerCircleRadius) {
  if (m_OnSuccessRangePaint) return std::nullopt;
  const auto& near = m_Blocks.BlocksNear(playerPosition, playerCircleRadius);
  const auto isReady = [](const CityBlock* block) { return block->isCanCommunicate(); };
  if (!m_Blocks.IsLoaded(playerPosition, playerCircleRadius) || !std::ranges::all_of(near, isReady))
    return std::nullopt;
  Ids ids;
  for (const CityBlock* block : near) {
    if (!block->visited() && !IsLockedField(*block, *CityBlockManager::game) &&
        IsInCircle(*block, playerPosition, playerCircleRadius)) {
      ids.push_back(block->uniqId());
    }
  }
  return ids;
}

void CityBlockVisits::UseRangePaint(float playerCircleRadius, UseRangePaintType useWowType,
                                    OnRangePaint onSuccess) {
  if (!CityBlockManager::isGameOn()) return;
  m_OnSuccessRangePaint = std::move(onSuccess);
  CityBlockUpdater::RangePaint(
      useWowType, framework::WhileAlive(m_Blocks, [this, playerCircleRadius](const auto& response) {
        m_States.Refresh(response.reservedBlockIds);  // the paints themselves come with their states
        if (response.playerUpdates) {                 // used just now, if it doesn't say
          const network::records::Wow now{static_cast<std::int32_t>(CityBlockStates::Now())};
          CityBlockManager::game->ReflectRangePaint(response.playerUpdates->wow.value_or(now));
        }
        if (response.walkStone) {
          CityBlockManager::game->ReflectWalkStone(*response.walkStone);
          if (response.walkStone->spend > 0 && response.useWowResult &&
              response.useWowResult->actual == UseRangePaintType::WalkStone)
            CityBlockManager::game->LogSpentWalkStones("happy", response.walkStone->spend);
        }
        if (const auto onSuccess = std::exchange(m_OnSuccessRangePaint, nullptr)) {
          onSuccess(playerCircleRadius, response.useWowResult);
        }
      }));
}

void CityBlockVisits::BuyGacha(
    std::function<void(const network::records::Block::StateRandomResponse&)> onSuccess,
    std::function<void()> onFailure) {
  if (!CityBlockManager::isGameOn()) return;
  CityBlockUpdater::Random(
      framework::WhileAlive(m_Blocks,
                            [this, onSuccess = std::move(onSuccess)](const auto& response) {
                              m_Replies.ApplyChangings(response, {}, false);
                              if (response.random && response.walkStone && response.walkStone->spend > 0)
                                CityBlockManager::game->LogSpentWalkStones("random_state_all",
                                                                           response.walkStone->spend);
                              framework::Call(onSuccess, response);
                            }),
      [onFailure = std::move(onFailure)] { framework::Call(onFailure); });
}

}  // namespace field
