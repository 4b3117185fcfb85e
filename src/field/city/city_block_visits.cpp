// The player's circle: the blocks in it are visited as the player walks.

#include <algorithm>

#include "field/city/city_block_manager.h"

namespace App::Field::Maps {

using Network::Entity::Block::UseWowType;

namespace {

constexpr int kHarvestField = 1;

bool IsLockedField(const CityBlock& block, const CityGame& game) {
  return !game.harvestEnabled() && block.GetFixture() != nullptr && block.GetFixture()->type == kHarvestField;
}

}  // namespace

void CityBlockManager::CheckInArea(const glm::vec3& playerPosition, float playerCircleRadius) {
  if (!isGameOn()) return;
  Ids due;
  const bool autoPaint = game->isAutoPaint();
  for (CityBlock* block : BlocksNear(playerPosition, playerCircleRadius)) {
    if (!Maps::IsInCircle(*block, playerPosition, playerCircleRadius)) continue;
    m_CheckInArea.insert(block->uniqId());
    if (!block->isCanCommunicate() || m_RefusedIds.contains(block->uniqId())) continue;
    const bool isDue =
        block->visited() ? autoPaint && block->isTappableOnServer() : !IsLockedField(*block, *game);
    if (!isDue) continue;
    block->SetConnecting(true);
    block->clickedPosition = block->GetPositionCloseToTapped(playerPosition);  // the paint spreads from there
    due.push_back(block->uniqId());
  }
  if (due.empty()) return;
  using Fwk::Core::WhileAlive;
  CityBlockUpdater::Visited(
      due,
      WhileAlive(*this, [this](const Changings& changings,
                               const Ids& ids) { ApplyChangings(changings, ids, false); }),
      WhileAlive(*this, [this](const Ids& ids) { OnStateChangedFailure(ids); }));
}

void CityBlockManager::CheckInAreaNoVisit(const glm::vec3& playerPosition, float playerCircleRadius) {
  for (const CityBlock* block : BlocksNear(playerPosition, playerCircleRadius)) {
    if (!block->painted() && Maps::IsInCircle(*block, playerPosition, playerCircleRadius)) {
      m_CheckInArea.insert(block->uniqId());
    }
  }
}

void CityBlockManager::UpdateInArea() {
  std::vector<std::string> changed;
  for (const std::string& id : m_CheckInArea) {
    if (!m_StayArea.contains(id)) changed.push_back(id);
  }
  for (const std::string& id : m_StayArea) {
    if (!m_CheckInArea.contains(id)) changed.push_back(id);
  }
  std::swap(m_StayArea, m_CheckInArea);
  m_CheckInArea.clear();
  for (const std::string& id : changed) {
    m_RefusedIds.erase(id);
    UpdateSelected(id);
  }
  for (const std::string& id : std::exchange(m_SelectedUniqIdsRefresh, {})) UpdateSelected(id);
}

bool CityBlockManager::Overlaps(const std::string& uniqId, const glm::vec3& playerPosition,
                                float playerCircleRadius) const {
  const CityBlock* block = GetBlock(uniqId);
  return block != nullptr && Maps::IsInCircle(*block, playerPosition, playerCircleRadius);
}

std::optional<CityBlockManager::Ids> CityBlockManager::CheckWow(const glm::vec3& playerPosition,
                                                                float playerCircleRadius) {
  if (m_OnSuccessWow) return std::nullopt;
  const bool isLoaded = std::ranges::any_of(
      m_Tiles, [&](const auto& t) { return t.second.lattice->Touches(playerPosition, playerCircleRadius); });
  const auto& near = BlocksNear(playerPosition, playerCircleRadius);
  const auto isReady = [](const CityBlock* block) { return block->isCanCommunicate(); };
  if (!isLoaded || !std::ranges::all_of(near, isReady)) return std::nullopt;
  Ids ids;
  for (const CityBlock* block : near) {
    if (!block->visited() && !IsLockedField(*block, *game) &&
        Maps::IsInCircle(*block, playerPosition, playerCircleRadius)) {
      ids.push_back(block->uniqId());
    }
  }
  return ids;
}

void CityBlockManager::UseHappy(float playerCircleRadius, UseWowType useWowType, OnWow onSuccess) {
  if (!isGameOn()) return;
  m_OnSuccessWow = std::move(onSuccess);
  CityBlockUpdater::Happy(
      useWowType, Fwk::Core::WhileAlive(*this, [this, playerCircleRadius](const auto& response) {
        Refresh(response.reservedBlockIds);  // the paints themselves come with their states
        if (response.playerUpdates) {        // used just now, if it doesn't say
          const Network::Entity::Wow now{static_cast<std::int32_t>(Now())};
          game->ReflectWow(response.playerUpdates->wow.value_or(now));
        }
        if (response.walkStone) {
          game->ReflectWalkStone(*response.walkStone);
          if (response.walkStone->spend > 0 && response.useWowResult &&
              response.useWowResult->actual == UseWowType::WalkStone)
            game->LogSpentWalkStones("happy", response.walkStone->spend);
        }
        if (const auto onSuccess = std::exchange(m_OnSuccessWow, nullptr)) {
          onSuccess(playerCircleRadius, response.useWowResult);
        }
      }));
}

void CityBlockManager::BuyGacha(
    std::function<void(const Network::Entity::Block::StateRandomResponse&)> onSuccess,
    std::function<void()> onFailure) {
  if (!isGameOn()) return;
  CityBlockUpdater::Random(
      Fwk::Core::WhileAlive(*this,
                            [this, onSuccess = std::move(onSuccess)](const auto& response) {
                              ApplyChangings(response, {}, false);
                              if (response.random && response.walkStone && response.walkStone->spend > 0)
                                game->LogSpentWalkStones("random_state_all", response.walkStone->spend);
                              Fwk::Core::Call(onSuccess, response);
                            }),
      [onFailure = std::move(onFailure)] { Fwk::Core::Call(onFailure); });
}

}  // namespace App::Field::Maps
