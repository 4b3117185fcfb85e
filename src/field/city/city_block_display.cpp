// The part of CityBlockManager for the look of the blocks: blinking, day and night, and hiding.

#include <cmath>
#include <glm/gtc/constants.hpp>

#include "engine/render/camera.h"
#include "field/blocks/block_resource_manager.h"
#include "field/camera/camera_controller.h"
#include "field/camera/place_of_map.h"
#include "field/city/city_block_builders.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/tile_lattice.h"
#include "field/world/map.h"

namespace field {

namespace {

constexpr float kBlinkSpeed = 2.2f, kPulseSpeed = 3.3333f;
constexpr glm::vec4 kRemoteOutlineColor(.16f, .47f, .86f, 1);
constexpr glm::vec4 kKerbColor(.82f, .8f, .75f, 1);
constexpr float kFineReach = 100;   // closer than this, grounds show all their details
constexpr float kRingReach = 1300;  // farther away, nobody sees how paint spreads within a block
constexpr float kKerbReach = 450;   // closer than this, the drawn map is too coarse to show block edges

}  // namespace

void CityBlockManager::UpdateRenderer(float deltaTime) {
  blinkAngle_ = std::fmod(blinkAngle_ + kBlinkSpeed * deltaTime, glm::two_pi<float>());
  pulseAngle_ = std::fmod(pulseAngle_ + kPulseSpeed * deltaTime, glm::two_pi<float>());
  const float swing = selection_->tapsEnabled() ? 1 : 0;  // what a tap doesn't reach stays still
  const float pulse = swing * std::sin(pulseAngle_) * .15f + .55f;

  CityBlockUpdateParameters frame;
  frame.deltaTime = deltaTime;
  frame.blink = swing * std::sin(blinkAngle_) * .5f + .5f;
  frame.remoteMode = selection_->remoteMode();
  frame.remoteOutlineColor = kRemoteOutlineColor;
  frame.visitedOutlineColor = glm::vec4(glm::vec3(environment_.edge), pulse);
  frame.paintedOutlineColor = glm::vec4(glm::vec3(environment_.paintedEdge), pulse);
  frame.harvestedOutlineColor = environment_.harvestedEdge;
  const float distance = map_.rig ? -map_.rig->zoom().amountZ() : 0;
  frame.spread = std::max(1.f, distance / kRingReach);
  const bool isNear = propVisible_ || (map_.rig && distance < kKerbReach);
  if (isNear) frame.kerbColor = kKerbColor * environment_.kerb;
  if (auto* resources = BlockResourceManager::instance())
    resources->SetNear(map_.rig && distance < kFineReach);
  if (const auto* camera = engine::Camera::Main()) frame.eye = camera->object().position();
  ForEachBlock([&](CityBlock& block) { block.UpdateRenderer(frame); });
}

void CityBlockManager::OnLateUpdate() { BlockRenderer::placeOfMap = PlaceOfMap(map_); }

void CityBlockManager::SetEnvironmentColor(const Environment& environment) {
  environment_ = environment;
  if (const auto* resources = BlockResourceManager::instance())
    resources->materials().SetEnvironment(environment.ground, environment.selection);
  ForEachBlock([&](CityBlock& block) { block.SetEnvironmentParameters(environment.ground); });
}

void CityBlockManager::SetVisible(bool blocks, bool prop) {
  blocksVisible_ = blocks;
  for (auto& [coord, tile] : tiles_) tile.lattice->parent().SetActive(blocks);
  propVisible_ = prop;
  builders_->live().ForEach(
      [prop](const std::string&, CityBlockBuilder& builder) { builder.SetVisibleOfZoomLevel(prop); });
}

// ---- Hiding around a point

void CityBlockManager::SetVisibleInCloseUp(const Ids& uniqIds, bool visible) {
  for (const std::string& id : uniqIds) {
    if (CityBlock* block = GetBlock(id)) block->SetVisibleInCloseUp(visible);
  }
}

void CityBlockManager::StoreInvisible(const glm::vec3& circlePosition, float circleRadius,
                                      const std::string& spared) {
  Ids hidden;
  for (const CityBlock* block : BlocksNear(circlePosition, circleRadius)) {
    if (!IsInCircle(*block, circlePosition, circleRadius)) continue;
    if (invisible_.insert(block->uniqId()).second) hidden.push_back(block->uniqId());
  }
  SetVisibleInCloseUp(hidden, false);
  onCloseUp.Raise(circlePosition, circleRadius, spared);
}

void CityBlockManager::RestoreVisible() {
  const auto hidden = std::exchange(invisible_, {});
  SetVisibleInCloseUp({hidden.begin(), hidden.end()}, true);
  onCloseUp.Raise({}, 0, {});
}

}  // namespace field
