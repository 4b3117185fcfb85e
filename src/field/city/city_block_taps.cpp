#include "field/city/city_block_taps.h"

#include <fmt/format.h>

#include <glm/geometric.hpp>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_states.h"
#include "field/city/tile_lattice.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "masterdata/tables/blocks.h"
#include "network/services/blocks.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/home_state.h"
#include "state/game/session/walking_points.h"
#include "tiles/convert.h"
#include "ui/dialogs/client_text.h"
#include "ui/logs/information_log_manager.h"

namespace field {

using framework::WhileAlive;
namespace services = network::services::Block;

namespace {

constexpr auto kStaysTappable = static_cast<int>(masterdata::BlockFixtureType::Tappable);

engine::GeoPoint LocationOf(const Map& map, const glm::vec3& position) {
  return tiles::Convert::WorldPositionToLocation(map.centre->centerLocation(), position);
}

bool IsTappableSquare(const CityBlock& block) {
  return block.visited() && block.GetFixture() != nullptr && block.GetFixture()->type == kStaysTappable;
}

}  // namespace

CityBlockTaps::Ids CityBlockTaps::GetBlockIdListOfTap(const glm::vec3& circlePosition, float circleRadius) {
  Ids ids;
  const auto* player = game_.playerWork();
  const bool canHarvest = player != nullptr && player->harvestEnabled();
  for (const CityBlock* block : blocks_.BlocksNear(circlePosition, circleRadius)) {
    if (!block->canCommunicate() || !block->isTapTarget()) continue;
    if (block->isHarvestable() && !canHarvest) continue;
    if (IsInCircle(*block, circlePosition, circleRadius)) ids.push_back(block->uniqId());
  }
  return ids;
}

std::string CityBlockTaps::GetBlockIdOfTap(const glm::vec3& circlePosition, float circleRadius) {
  const CityBlock* nearest = nullptr;
  float least = 0;
  for (const CityBlock* block : blocks_.BlocksNear(circlePosition, circleRadius)) {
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

// Marks the block as busy until the server answers, and lets light rise around it.
void CityBlockTaps::Connect(CityBlock& block, const glm::vec3& position) {
  block.clickedPosition = position;
  block.popupPosition = block.position();
  block.SetConnecting(true);
  block.SetBoundaryParameters();
}

void CityBlockTaps::Tap(const Ids& uniqIds, const glm::vec3& position, const std::string& blockId) {
  if (!CityBlockManager::isGameOn()) return;
  for (const std::string& id : uniqIds) {
    if (CityBlock* block = blocks_.GetBlock(id)) Connect(*block, position);
  }
  if (CityBlock* block = blocks_.GetBlock(blockId)) block->popupPosition = block->clickedPosition;
  if (uniqIds.empty()) return;
  network::records::Block::StateUpdatingsWithTapLocation tap;
  tap.blockIds = uniqIds;
  const engine::GeoPoint location = LocationOf(blocks_.map(), position);
  tap.lat = fmt::format("{}", location.latitude);  // the shortest text that gives the same number
  tap.lng = fmt::format("{}", location.longitude);
  std::make_shared<services::StatesTap>()->Put(
      tap, OnChanged(uniqIds), WhileAlive(blocks_, [=, this](auto) { states_.ReadAgain(uniqIds); }));
}

std::function<void(const CityBlockReplies::Changings&)> CityBlockTaps::OnChanged(const Ids& uniqIds) {
  return WhileAlive(blocks_,
                    [=, this](const auto& changings) { replies_.ApplyChangings(changings, uniqIds, true); });
}

void CityBlockTaps::VisitedState(const std::string& uniqId, const glm::vec3& position) {
  const CityBlock* block = blocks_.GetBlock(uniqId);
  if (block == nullptr || !block->canCommunicate() || !block->isTapTarget()) return;
  if (block->painted() && !IsTappableSquare(*block)) return;
  Tap({uniqId}, position, {});
}

void CityBlockTaps::RemoteState(const std::string& uniqId, const glm::vec3& position) {
  CityBlock* block = blocks_.GetBlock(uniqId);
  if (!CityBlockManager::isGameOn() || block == nullptr) return;
  // The player may have paid for the block in the moment in which its state is read again.
  if (block->connecting()) return states_.ReadAgain({uniqId}, [=, this] { RemoteState(uniqId, position); });
  if (!block->canCommunicate() || !block->selected()) return;
  Connect(*block, position);
  block->popupPosition = position;  // the block's middle may be out of sight
  using Reason = services::StatesRemote::FailureReason;
  const auto onFailure = [=, this](Reason reason) {
    if (reason == Reason::OutOfWalkingPoints) return OnShortage(uniqId);
    states_.ReadAgain({uniqId}, [=, this] { TellIfPainted(uniqId); });
  };
  std::make_shared<services::StatesRemote>()->Put({.blockIds = {uniqId}}, OnChanged({uniqId}),
                                                  WhileAlive(blocks_, onFailure));
}

// Tells the player if the block is already painted: by another device, or by a walk that was reported late.
void CityBlockTaps::TellIfPainted(const std::string& uniqId) const {
  const CityBlock* block = blocks_.GetBlock(uniqId);
  auto* log = ui::InformationLogManager::instance();
  if (block != nullptr && block->painted() && log != nullptr)
    log->AddMessage(ui::ClientText("LOG_BLOCK_PAINTED"), ui::InformationLogManager::PaintPercent);
}

void CityBlockTaps::OnShortage(const std::string& uniqId) {
  if (CityBlock* refused = blocks_.GetBlock(uniqId)) refused->SetConnecting(false);
  game_.home().remoteShortagePointInformation = {uniqId};
  if (auto* log = ui::InformationLogManager::instance()) log->AddRemoteShortageWalkingPoints();
}

// ---- Questions about a block

bool CityBlockTaps::IsTapped(const std::string& uniqId) const {
  const CityBlock* block = blocks_.GetBlock(uniqId);
  return block != nullptr && block->clickedPosition != glm::vec3(0);
}

bool CityBlockTaps::IsVisited(const std::string& uniqId, bool isCircleRange) const {
  const CityBlock* block = blocks_.GetBlock(uniqId);
  if (block == nullptr || !block->canCommunicate()) return false;
  return block->painted() ? IsTappableSquare(*block) : block->visited() || isCircleRange;
}

bool CityBlockTaps::IsRemoteTapTarget(const std::string& uniqId) const {
  const CityBlock* block = blocks_.GetBlock(uniqId);
  return block != nullptr && block->canCommunicate() && block->selected();
}

int CityBlockTaps::GetRemoteRequiredWalkingPoints(const std::string& uniqId) const {
  const CityBlock* block = blocks_.GetBlock(uniqId);
  return block != nullptr ? block->remoteRequired.walkingPoints : 0;
}

int CityBlockTaps::GetRemoteRequiredChargeCount(const std::string& uniqId) const {
  const state::WalkingPoints& points = game_.walkingPoints();
  const std::int64_t missing = GetRemoteRequiredWalkingPoints(uniqId) - points.current();
  if (missing < 1 || points.max() < 1) return 0;
  return static_cast<int>((missing + points.max() - 1) / points.max());
}

}  // namespace field
