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
#include "ui/widgets/sound_setting.h"

namespace field {

using engine::PointerTrigger;

namespace {

constexpr double kLongTapDuration = .8;

}  // namespace

CityBlock::CityBlock(const Map& map, const tiles::TileBlock& block)
    : map_(map),
      uniqId_(block.block_id),
      sectionBlockId_(block.lv2_parent_block_id),
      neighboringCityBlockIds_(block.neighbors),
      attributes_(block.attributes),
      location_(block.representative_point) {
  for (const auto& link : block.links) linkCityBlockIds_.push_back(link.block_id);
  ForcePositionUpdate();
}

CityBlock::~CityBlock() {
  ForEachBuilder([](CityBlockBuilder& b) { b.collider().RemoveEventListeners(); });
}

void CityBlock::ForcePositionUpdate() {
  position_ = tiles::Convert::CalculateWorldPosition(map_.centre ? map_.centre->centerLocation() : location_,
                                                     location_);
  popupPosition = position_;
}

// ---- Tiles

void CityBlock::AddBuilder(const glm::ivec3& tileCoord, CityBlockBuilder& builder) {
  builders_.emplace(tileCoord, builder);
}

engine::Ref<CityBlockBuilder> CityBlock::RemoveBuilder(const glm::ivec3& tileCoord) {
  const auto node = builders_.extract(tileCoord);
  return node ? node.mapped() : nullptr;
}

void CityBlock::SetUpBuilder(CityBlockBuilder& builder) {
  builder.SetGroundParameters(groundKind_, clickedPosition, false);
  builder.SetPropParameters(propId_, uniqId_, false, false);
  builder.SetSelectedParameters(blinks_, selectedColor_);
  builder.SetEdgeParameters(edgeMode_);
  BlockCollider& collider = builder.collider();
  collider.RemoveEventListeners();
  collider.AddEventListener(PointerTrigger::Press, [this](auto& e) { OnPointerDown(e); });
  collider.AddEventListener(PointerTrigger::Release, [this](auto& e) { OnPointerUp(e); });
  collider.AddEventListener(PointerTrigger::Click, [this](auto& e) { OnPointerClick(e); });
  collider.AddEventListener(PointerTrigger::Drag, [this](auto& e) { OnPointerUp(e); });  // ends a long press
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
    return blockFixtures_ != nullptr && static_cast<Type>(blockFixtures_->type) == type;
  };
  if (isHarvestable()) return true;
  if (selected()) return !is(Type::HarvestField);
  if (painted()) return visited() && is(Type::Tappable);
  return visited();
}

// ---- Display

void CityBlock::SetGroundAndPropParameters(int groundKind, int propId, bool tap, bool instant) {
  groundKind_ = groundKind;
  propId_ = propId;
  ForEachBuilder([&](CityBlockBuilder& b) {
    b.SetGroundParameters(groundKind, clickedPosition, tap);
    b.SetPropParameters(propId, uniqId_, tap, instant);
  });
  if (tap && propId != 0) ui::SoundSetting::PlaySound("SE_APPEAR_PROPS", popupPosition);
}

void CityBlock::SetSelected(bool selected, bool blinks, const glm::vec4& color) {
  SetFlag(Selected, selected);
  UpdateColliderEnabled();
  blinks_ = blinks;
  selectedColor_ = color;
  ForEachBuilder([&](CityBlockBuilder& b) { b.SetSelectedParameters(blinks, color); });
}

void CityBlock::SetRemoteModeParameters(bool value) {
  SetFlag(RemoteMode, value);
  UpdateColliderEnabled();
  ForEachBuilder([=](CityBlockBuilder& b) { b.SetRemoteModeParameters(value); });
}

void CityBlock::SetEdgeParameters(CityBlockBuilder::EdgeMode value) {
  edgeMode_ = value;
  ForEachBuilder([=](CityBlockBuilder& b) { b.SetEdgeParameters(value); });
}

void CityBlock::SetEnvironmentParameters(const glm::vec4& color) {
  ForEachBuilder([&](CityBlockBuilder& b) { b.SetEnvironmentParameters(color); });
}

void CityBlock::SetVisibleInCloseUp(bool value) {
  ForEachBuilder([=](CityBlockBuilder& b) { b.SetVisibleInCloseUp(value); });
}

void CityBlock::PlayPaint() {
  if (map_.effects) map_.effects->CreateEffectOneShot("PaintBurst", {.position = clickedPosition});
  PutEnergyBall(EnergyBallManager::Kind::None);
}

void CityBlock::PutEnergyBall(EnergyBallManager::Kind kind) {
  ForEachBuilder([=](CityBlockBuilder& b) { b.PutEnergyBall(kind); });
}

void CityBlock::SetBoundaryParameters() {
  ForEachBuilder([](CityBlockBuilder& b) { b.PutAurora(); });
}

void CityBlock::UpdateRenderer(const CityBlockUpdateParameters& frame) {
  if (Has(LongTapCheck) && engine::RealTime() - pressTime_ > kLongTapDuration) {
    SetFlag(LongTapCheck, false);
    SetFlag(LongTapMode, true);
    framework::Call(onPointerLongClick, uniqId_, clickedPosition);
  }
  ForEachBuilder([&](CityBlockBuilder& b) { b.UpdateRenderer(frame); });
}

// ---- Taps

void CityBlock::OnPointerDown(const engine::PointerEvent& event) {
  if (!event.isPrimary()) return;
  if (const auto ground = WorldGround::GetWorldPosition(event.position))
    clickedPosition = popupPosition = *ground;
  SetFlag(LongTapMode, false);
  SetFlag(LongTapCheck, Has(LongTapEnabled | Selected) && !Has(RemoteMode));
  if (Has(LongTapCheck)) pressTime_ = engine::RealTime();
}

void CityBlock::OnPointerUp(const engine::PointerEvent& event) {
  if (event.isPrimary()) SetFlag(LongTapCheck, false);
}

void CityBlock::OnPointerClick(const engine::PointerEvent& event) {
  if (!event.isPrimary() || Has(LongTapMode)) return;
  if (Has(Visited) || Has(RemoteMode)) framework::Call(onPointerClick, uniqId_, clickedPosition);
}

}  // namespace field
