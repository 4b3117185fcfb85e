#include "field/blocks/city_block.h"

#include <glm/geometric.hpp>

#include "engine/scene/now.h"
#include "field/effects/effect_manager.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "field/world/world_ground.h"
#include "framework/objects/call.h"
#include "masterdata/tables/blocks.h"
#include "tiles/convert.h"

namespace field {

using engine::PointerTrigger;

namespace {

constexpr double kLongTapDuration = .8;

}  // namespace

CityBlock::CityBlock(const Map& map, const tiles::TileBlock& block)
    : m_Map(map),
      m_UniqId(block.block_id),
      m_SectionBlockId(block.lv2_parent_block_id),
      m_NeighboringCityBlockIds(block.neighbors),
      m_Attributes(block.attributes),
      m_Location(block.representative_point) {
  for (const auto& link : block.links) m_LinkCityBlockIds.push_back(link.block_id);
  ForcePositionUpdate();
}

CityBlock::~CityBlock() {
  ForEachBuilder([](CityBlockBuilder& b) { b.collider().RemoveEventListeners(); });
}

void CityBlock::ForcePositionUpdate() {
  m_Position = tiles::Convert::CalculateWorldPosition(
      m_Map.centre ? m_Map.centre->centerLocation() : m_Location, m_Location);
  popupPosition = m_Position;
}

// ---- Tiles

void CityBlock::AddBuilder(const glm::ivec3& tileCoord, CityBlockBuilder& builder) {
  m_BuilderDictionary.emplace(tileCoord, builder);
}

engine::Ref<CityBlockBuilder> CityBlock::RemoveBuilder(const glm::ivec3& tileCoord) {
  const auto node = m_BuilderDictionary.extract(tileCoord);
  return node ? node.mapped() : nullptr;
}

void CityBlock::InitializeCopy(CityBlockBuilder& builder) {
  builder.SetGroundParameters(m_GroundValue, clickedPosition, false);
  builder.SetPropParameters(m_PropValue, m_UniqId, false, false);
  builder.SetSelectedParameters(m_SelectedValue, m_SelectedColor);
  builder.SetEdgeParameters(m_EdgeMode);
  BlockCollider& collider = builder.collider();
  collider.RemoveEventListeners();
  collider.AddEventListener(PointerTrigger::Press, [this](auto& e) { OnPointerDown(e); });
  collider.AddEventListener(PointerTrigger::Release, [this](auto& e) { OnPointerUp(e); });
  collider.AddEventListener(PointerTrigger::Click, [this](auto& e) { OnPointerClick(e); });
  collider.AddEventListener(PointerTrigger::Drag, [this](auto& e) { OnPointerUp(e); });  // no long tap
  UpdateColliderEnabled();
}

// ---- State

void CityBlock::SetFlags(bool visited, bool painted, bool harvest, bool longTapEnabled) {
  SetFlag(Initialized, true);
  SetFlag(Visited, visited);
  SetFlag(Painted, painted);
  SetFlag(Harvest, harvest);
  SetFlag(LongTapEnabled, longTapEnabled);
  SetFlag(RemoteTapEnabled, false);
  UpdateColliderEnabled();
}

void CityBlock::UpdateColliderEnabled() {
  const bool enabled = Has(RemoteMode) ? Has(Selected) : Has(Visited) || Has(LongTapEnabled);
  ForEachBuilder([=](CityBlockBuilder& b) { b.collider().SetEnabled(enabled); });
}

bool CityBlock::isTapTarget() const {
  using Type = masterdata::BlockFixtureType;
  const auto is = [this](Type type) {
    return m_BlockFixtures != nullptr && static_cast<Type>(m_BlockFixtures->type) == type;
  };
  if (isHarvestable()) return true;
  if (selected()) return !is(Type::HarvestField);
  if (painted()) return visited() && is(Type::Tappable);
  return visited();
}

// ---- Display

void CityBlock::SetGroundAndPropParameters(int groundValue, int propValue, bool tap, bool instant) {
  m_GroundValue = groundValue;
  m_PropValue = propValue;
  ForEachBuilder([&](CityBlockBuilder& b) {
    b.SetGroundParameters(groundValue, clickedPosition, tap);
    b.SetPropParameters(propValue, m_UniqId, tap, instant);
  });
}

void CityBlock::SetSelected(bool flag, bool value, const glm::vec4& color) {
  SetFlag(Selected, flag);
  UpdateColliderEnabled();
  m_SelectedValue = value;
  m_SelectedColor = color;
  ForEachBuilder([&](CityBlockBuilder& b) { b.SetSelectedParameters(value, color); });
}

void CityBlock::SetRemoteModeParameters(bool value) {
  SetFlag(RemoteMode, value);
  UpdateColliderEnabled();
  ForEachBuilder([=](CityBlockBuilder& b) { b.SetRemoteModeParameters(value); });
}

void CityBlock::SetEdgeParameters(CityBlockBuilder::EdgeMode value) {
  m_EdgeMode = value;
  ForEachBuilder([=](CityBlockBuilder& b) { b.SetEdgeParameters(value); });
}

void CityBlock::SetEnvironmentParameters(const glm::vec4& color) {
  ForEachBuilder([&](CityBlockBuilder& b) { b.SetEnvironmentParameters(color); });
}

void CityBlock::SetVisibleInCloseUp(bool value) {
  ForEachBuilder([=](CityBlockBuilder& b) { b.SetVisibleInCloseUp(value); });
}

void CityBlock::PlayPaint() {
  if (m_Map.effects) m_Map.effects->CreateEffectOneShot("PaintBurst", {.position = clickedPosition});
  PutEnergyBall(EnergyBallManager::Kind::None);
}

void CityBlock::PutEnergyBall(EnergyBallManager::Kind kind) {
  ForEachBuilder([=](CityBlockBuilder& b) { b.PutEnergyBall(kind); });
}

void CityBlock::SetBoundaryParameters() {
  ForEachBuilder([](CityBlockBuilder& b) { b.PutAurora(); });
}

void CityBlock::UpdateRenderer(const CityBlockUpdateParameters& updateParameters) {
  if (Has(LongTapCheck) && engine::RealTime() - m_LastTapTime > kLongTapDuration) {
    SetFlag(LongTapCheck, false);
    SetFlag(LongTapMode, true);
    framework::Call(onPointerLongClick, m_UniqId, clickedPosition);
  }
  ForEachBuilder([&](CityBlockBuilder& b) { b.UpdateRenderer(updateParameters); });
}

// ---- Taps

void CityBlock::OnPointerDown(const engine::PointerEvent& event) {
  if (!event.isPrimary()) return;
  if (const auto ground = WorldGround::GetWorldPosition(event.position))
    clickedPosition = popupPosition = *ground;
  SetFlag(LongTapMode, false);
  SetFlag(LongTapCheck, Has(LongTapEnabled | Selected) && !Has(RemoteMode));
  if (Has(LongTapCheck)) m_LastTapTime = engine::RealTime();
}

void CityBlock::OnPointerUp(const engine::PointerEvent& event) {
  if (event.isPrimary()) SetFlag(LongTapCheck, false);
}

void CityBlock::OnPointerClick(const engine::PointerEvent& event) {
  if (!event.isPrimary() || Has(LongTapMode)) return;
  if (Has(Visited) || Has(RemoteMode)) framework::Call(onPointerClick, m_UniqId, clickedPosition);
}

}  // namespace field
