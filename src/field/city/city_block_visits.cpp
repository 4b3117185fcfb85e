#include "field/city/city_block_visits.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <utility>

#include "engine/scene/engine.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/city/tile_lattice.h"
#include "framework/connection/connection_manager.h"
#include "framework/objects/call.h"
#include "masterdata/tables/blocks.h"
#include "masterdata/tables/efficacies.h"
#include "network/services/blocks.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/field_efficacies.h"
#include "ui/widgets/sound_setting.h"

namespace field {

using framework::WhileAlive;
using network::records::Block::UseRangePaintType;

// Whether the block is a field, and the player's rank can't harvest yet.
bool CityBlockVisits::IsLockedField(const CityBlock& block) const {
  constexpr auto kHarvestField = static_cast<int>(masterdata::BlockFixtureType::HarvestField);
  if (block.GetFixture() == nullptr || block.GetFixture()->type != kHarvestField) return false;
  const auto* player = m_Game.playerWork();
  return player == nullptr || !player->harvestEnabled();
}

// After some seconds of steps, and again after as many more. A train that leaves its station is soon too fast
// for that, and positions that tremble lead nowhere.
bool CityBlockVisits::HasWalked(const glm::vec3& position) {
  constexpr float kLook = 2, kEnough = 12;          // seconds
  constexpr float kSlowest = .5f, kFastest = 4.5f;  // metres a second
  m_Steps.sinceLook += engine::Engine::Current().clock().delta;
  if (m_Steps.sinceLook < kLook) return false;
  const float metres = glm::distance(m_Steps.from, position);
  const float pace = (metres - m_Steps.metres) / m_Steps.sinceLook;
  const float seconds = m_Steps.seconds + m_Steps.sinceLook;
  const bool areSteps = pace >= kSlowest && pace <= kFastest, areEnough = areSteps && seconds >= kEnough;
  m_Steps = areSteps && !areEnough ? Steps{m_Steps.from, metres, seconds} : Steps{position};
  return areEnough;
}

// A visited block that a ride has left unpainted is due once more when the circle reaches it, and those in
// the circle again from time to time. Auto paint also taps painted ones, each time the circle reaches them.
bool CityBlockVisits::IsDue(const CityBlock& block, bool isAgain) const {
  if (!block.visited()) return !IsLockedField(block);
  const bool isReached = !m_Selection.IsInCircle(block.uniqId());
  if (!block.painted()) return isReached || isAgain;
  return isReached && m_IsPaintingByItself && block.isTappableOnServer();
}

// Without a connection no visit is begun: the walk is kept anyway.
void CityBlockVisits::CheckInArea(const glm::vec3& playerPosition, float playerCircleRadius) {
  if (!CityBlockManager::isGameOn()) return;
  const bool isCut = framework::ConnectionManager::instance()->isCut();
  constexpr auto kAutoPaint = static_cast<int>(masterdata::EfficacyKind::AutoPaint);
  const bool wasPainting =
      std::exchange(m_IsPaintingByItself, m_Game.efficacies().EnableEfficacyKind(kAutoPaint));
  const bool isAgain = HasWalked(playerPosition) || (m_IsPaintingByItself && !wasPainting);
  Ids due;
  for (CityBlock* block : m_Blocks.BlocksNear(playerPosition, playerCircleRadius)) {
    if (!IsInCircle(*block, playerPosition, playerCircleRadius)) continue;
    m_CheckInArea.insert(block->uniqId());
    if (!block->isCanCommunicate() || m_Replies.IsRefused(block->uniqId()) || !IsDue(*block, isAgain))
      continue;
    block->SetFlag(CityBlock::Visited, false);  // until the server has heard of it
    if (isCut) continue;
    block->SetConnecting(true);
    block->clickedPosition = block->GetPositionCloseToTapped(playerPosition);  // the paint spreads from there
    due.push_back(block->uniqId());
  }
  if (!due.empty()) Visit(due);
}

void CityBlockVisits::Visit(const Ids& uniqIds) {
  std::make_shared<network::services::Block::StatesVisit>()->Put(
      {.blockIds = uniqIds, .useWowType = {}},
      WhileAlive(m_Blocks,
                 [=, this](const auto& changings) { m_Replies.ApplyChangings(changings, uniqIds, false); }),
      WhileAlive(m_Blocks, [=, this] { m_Replies.OnStateChangedFailure(uniqIds); }));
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
  if (!m_Blocks.IsComplete(playerPosition, playerCircleRadius) || !std::ranges::all_of(near, isReady))
    return std::nullopt;
  Ids ids;
  for (const CityBlock* block : near) {
    if (!block->Has(CityBlock::Visited | CityBlock::Painted) && !IsLockedField(*block) &&
        IsInCircle(*block, playerPosition, playerCircleRadius)) {
      ids.push_back(block->uniqId());
    }
  }
  return ids;
}

void CityBlockVisits::UseRangePaint(float playerCircleRadius, UseRangePaintType type,
                                    OnRangePaint onSuccess) {
  if (!CityBlockManager::isGameOn()) return;
  m_OnSuccessRangePaint = std::move(onSuccess);
  const auto finish = [this, playerCircleRadius](const auto& result) {
    if (const auto onSuccess = std::exchange(m_OnSuccessRangePaint, nullptr))
      onSuccess(playerCircleRadius, result);
  };
  std::make_shared<network::services::Block::StatesRangePaint>()->Put(
      type,
      WhileAlive(m_Blocks,
                 [=, this](const auto& response) {
                   m_States.Refresh(
                       response.reservedBlockIds);  // the paints themselves come with their states
                   for (std::size_t i = 0; i < response.reservedBlockIds.size(); ++i)
                     ui::SoundSetting::PlaySound("SE_OPEN_BLOCK");
                   m_Game.ReflectRangePaint(response);
                   finish(response.useWowResult);
                 }),
      WhileAlive(m_Blocks, [=, this] {  // the game thought otherwise
        m_Game.GetUpdateRequest().player = m_Game.GetUpdateRequest().walkStone = true;
        finish(std::nullopt);
      }));
}

void CityBlockVisits::BuyGacha(
    std::function<void(const network::records::Block::StateRandomResponse&)> onSuccess,
    std::function<void()> onFailure) {
  if (!CityBlockManager::isGameOn()) return;
  std::make_shared<network::services::Block::StatesRandom>()->Put(
      WhileAlive(m_Blocks,
                 [this, onSuccess = std::move(onSuccess)](const auto& response) {
                   m_Replies.ApplyChangings(response, {}, false);
                   if (response.random) m_Game.ReportSpent("random_state_all", response.walkStone);
                   framework::Call(onSuccess, response);
                 }),
      WhileAlive(m_Blocks, [this, onFailure = std::move(onFailure)](auto reason) {
        using enum network::services::Block::StatesRandom::FailureReason;
        if (reason == NotEnoughWalkStone)
          m_Game.GetUpdateRequest().walkStone = true;  // the game thought otherwise
        framework::Call(onFailure);
      }));
}

}  // namespace field
