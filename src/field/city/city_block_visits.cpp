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
#include "framework/records/required.h"
#include "masterdata/tables/blocks.h"
#include "masterdata/tables/efficacies.h"
#include "network/services/blocks.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/field_efficacies.h"
#include "ui/widgets/sound_setting.h"

namespace field {

using framework::WhileAlive;

// Whether the block is a field that the player's rank can't harvest yet.
bool CityBlockVisits::IsLockedField(const CityBlock& block) const {
  constexpr auto kHarvestField = static_cast<int>(masterdata::BlockFixtureType::HarvestField);
  if (block.GetFixture() == nullptr || block.GetFixture()->type != kHarvestField) return false;
  const auto* player = game_.playerWork();
  return player == nullptr || !player->harvestEnabled();
}

// Whether the player has walked for twelve seconds without a rest; then starts counting anew. A train that
// leaves its station is soon too fast to count as walking, and positions that merely tremble cover too little
// distance.
bool CityBlockVisits::HasWalked(const glm::vec3& position) {
  constexpr float kLook = 2, kEnough = 12;          // seconds
  constexpr float kSlowest = .5f, kFastest = 4.5f;  // metres per second
  steps_.sinceLook += engine::Engine::Current().clock().delta;
  if (steps_.sinceLook < kLook) return false;
  const float metres = glm::distance(steps_.from, position);
  const float pace = (metres - steps_.metres) / steps_.sinceLook;
  const float seconds = steps_.seconds + steps_.sinceLook;
  const bool areSteps = pace >= kSlowest && pace <= kFastest, areEnough = areSteps && seconds >= kEnough;
  steps_ = areSteps && !areEnough ? Steps{steps_.from, metres, seconds} : Steps{position};
  return areEnough;
}

// Whether a block in the player's circle should be visited now. A visited block that is still unpainted, as
// after a ride, is visited again when the circle reaches it, and whenever `isAgain` is set. Auto paint also
// taps painted blocks each time the circle reaches them.
bool CityBlockVisits::IsDue(const CityBlock& block, bool isAgain) const {
  if (!block.visited()) return !IsLockedField(block);
  const bool isReached = !selection_.IsInCircle(block.uniqId());
  if (!block.painted()) return isReached || isAgain;
  return isReached && isPaintingByItself_ && block.isTappableOnServer();
}

// Finds the blocks in the circle and visits those that are due. Visits none without a connection, because the
// recorded walk is sent later.
void CityBlockVisits::CheckInArea(const glm::vec3& playerPosition, float playerCircleRadius) {
  if (!CityBlockManager::isGameOn()) return;
  const bool isCut = framework::ConnectionManager::instance()->isCut();
  const bool wasPainting =
      std::exchange(isPaintingByItself_, game_.efficacies().IsRunning(masterdata::EfficacyKind::AutoPaint));
  const bool isAgain = HasWalked(playerPosition) || (isPaintingByItself_ && !wasPainting);
  Ids due;
  for (CityBlock* block : blocks_.BlocksNear(playerPosition, playerCircleRadius)) {
    if (!IsInCircle(*block, playerPosition, playerCircleRadius)) continue;
    checkInArea_.insert(block->uniqId());
    if (!block->canCommunicate() || replies_.IsRefused(block->uniqId()) || !IsDue(*block, isAgain)) continue;
    if (states_.IsPaintHeld(block->uniqId())) continue;
    block->SetFlag(CityBlock::Visited, false);  // not visited until the server has answered
    if (isCut) continue;
    block->SetConnecting(true);
    block->clickedPosition = block->GetPositionCloseToTapped(playerPosition);  // where the paint starts
    due.push_back(block->uniqId());
  }
  if (!due.empty()) Visit(due);
}

void CityBlockVisits::Visit(const Ids& uniqIds) {
  std::make_shared<network::services::Block::StatesVisit>()->Put(
      {.blockIds = uniqIds, .useWowType = {}},
      WhileAlive(blocks_,
                 [=, this](const auto& changings) { replies_.ApplyChangings(changings, uniqIds, false); }),
      WhileAlive(blocks_, [=, this] { replies_.OnStateChangedFailure(uniqIds); }));
}

void CityBlockVisits::CheckInAreaNoVisit(const glm::vec3& playerPosition, float playerCircleRadius) {
  for (const CityBlock* block : blocks_.BlocksNear(playerPosition, playerCircleRadius)) {
    if (!block->painted() && IsInCircle(*block, playerPosition, playerCircleRadius)) {
      checkInArea_.insert(block->uniqId());
    }
  }
}

void CityBlockVisits::Update() {
  for (const std::string& id : selection_.SetStayArea(std::exchange(checkInArea_, {}))) {
    replies_.Forgive(id);
  }
}

bool CityBlockVisits::Overlaps(const std::string& uniqId, const glm::vec3& playerPosition,
                               float playerCircleRadius) const {
  const CityBlock* block = blocks_.GetBlock(uniqId);
  return block != nullptr && IsInCircle(*block, playerPosition, playerCircleRadius);
}

bool CityBlockVisits::IsReadyForRangePaint(const glm::vec3& playerPosition, float radius) const {
  return blocks_.IsComplete(playerPosition, radius) &&
         std::ranges::all_of(blocks_.BlocksNear(playerPosition, radius), &CityBlock::canCommunicate);
}

void CityBlockVisits::UseRangePaint(
    const network::records::Block::RangePaintUpdating& use,
    std::function<void(const network::records::Block::UseRangePaintResult&)> onSuccess,
    std::function<void()> onRefused) {
  if (!CityBlockManager::isGameOn()) return;
  std::make_shared<network::services::Block::StatesRangePaint>()->Put(
      use,
      WhileAlive(blocks_,
                 [this, onSuccess = std::move(onSuccess)](const auto& response) {
                   const auto& result = framework::Required(response.useWowResult);
                   states_.Refresh(
                       response.reservedBlockIds);  // shows the new paint once the states have arrived
                   for (const std::string& id : response.reservedBlockIds) {
                     if (const CityBlock* block = blocks_.GetBlock(id))
                       ui::SoundSetting::PlaySound("SE_OPEN_BLOCK", block->popupPosition);
                   }
                   game_.ReflectRangePaint(response);
                   framework::Call(onSuccess, result);
                 }),
      WhileAlive(blocks_, [this, onRefused = std::move(onRefused)] {  // the game's values are out of date
        game_.outdated().player = game_.outdated().walkStone = true;
        framework::Call(onRefused);
      }));
}

void CityBlockVisits::BuyGacha(
    std::function<void(const network::records::Block::StateRandomResponse&)> onSuccess,
    std::function<void()> onFailure) {
  if (!CityBlockManager::isGameOn()) return;
  std::make_shared<network::services::Block::StatesRandom>()->Put(
      WhileAlive(blocks_,
                 [this, onSuccess = std::move(onSuccess)](const auto& response) {
                   replies_.ApplyChangings(response, {}, false);
                   if (response.random) game_.ReportSpent("random_state_all", response.walkStone);
                   framework::Call(onSuccess, response);
                 }),
      WhileAlive(blocks_, [this, onFailure = std::move(onFailure)](auto reason) {
        using enum network::services::Block::StatesRandom::FailureReason;
        // The game has shown more walk stones than the player has.
        if (reason == NotEnoughWalkStone) game_.outdated().walkStone = true;
        framework::Call(onFailure);
      }));
}

}  // namespace field
