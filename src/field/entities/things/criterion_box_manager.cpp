#include "field/entities/things/criterion_box_manager.h"

#include <functional>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/effects/effect_manager.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/look/box_models.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "state/game/game.h"
#include "state/game/session/block_paint.h"
#include "tiles/convert.h"

namespace field {

using state::BlockPaints;

namespace {

constexpr const char* kOpening = "500100704";
constexpr float kOpenTime = 4;  // seconds until an opened box has gone

}  // namespace

void CriterionBoxManager::OnStart() {
  CityBlockManager& city = *map_.city;
  city.onTileDestroyed.Add(*this, [this](const glm::ivec3&) { RemoveUnloaded(); });
  city.states().onBoxFound.Add(
      *this, [this](const CityBlock& block, int boxId, bool isNew) { AddToCityBlock(block, boxId, isNew); });
  city.states().onPainted.Add(*this, [this](const CityBlock& block) { RemoveFromCityBlock(block.uniqId()); });
  game_.work.blockPaints().onSet.Add(*this, [this](int level, const std::string& id, std::int32_t percent) {
    if (level == BlockPaints::kSection && percent > 0) AddSectionBlock(id);
  });
}

void CriterionBoxManager::AddToCityBlock(const CityBlock& block, int criterionBoxId, bool isNew) {
  const auto* section = game_.work.blockPaints().Find(BlockPaints::kSection, block.sectionBlockId());
  const bool isBegun = section != nullptr && section->percent.value_or(0) > 0;
  const bool waitsForPaint = section != nullptr && !isBegun;
  const auto [entry, isAdded] = boxes_.try_emplace(
      block.uniqId(), Box{block.sectionBlockId(), block.location(), criterionBoxId, isNew || waitsForPaint});
  if (isAdded && isBegun) Put(entry->first, entry->second);
}

void CriterionBoxManager::AddSectionBlock(const std::string& sectionBlockId) {
  for (auto& [block, box] : boxes_) {
    if (box.section == sectionBlockId && !box.isShown) Put(block, box);
  }
}

bool CriterionBoxManager::HasBox(const std::string& cityBlockId) const {
  const auto box = boxes_.find(cityBlockId);
  return box != boxes_.end() && box->second.isShown;
}

void CriterionBoxManager::Put(const std::string& cityBlockId, Box& box) const {
  box.isShown = true;
  auto* boxes = map_.boxObjects.get();
  if (boxes == nullptr || game_.tables.GetCriterionBox(box.id) == nullptr) return;
  const auto degrees = static_cast<float>(std::hash<std::string>()(cityBlockId) % 360);
  boxes->Activate(cityBlockId, kWrappedBox,
                  tiles::Convert::CalculateWorldPosition(map_.centre->centerLocation(), box.location),
                  degrees, box.isNew);
}

void CriterionBoxManager::RemoveFromCityBlock(const std::string& cityBlockId) {
  if (boxes_.erase(cityBlockId) == 0) return;
  EffectManager::Player light;
  auto* boxes = map_.boxObjects.get();
  if (auto* box = boxes != nullptr ? boxes->Get(cityBlockId) : nullptr) {
    boxes->SetOpen(cityBlockId);
    if (boxes->displayMode() == DisplayMode::Display3D) {
      light = map_.effects->CreateEffect(kOpening, box->object());
    }
  }
  Run(framework::CallAfterSeconds(kOpenTime, [this, cityBlockId, light]() mutable {
    EffectManager::DestroyEffect(light, true);
    if (!boxes_.contains(cityBlockId)) TakeAway(cityBlockId);
  }));
}

void CriterionBoxManager::TakeAway(const std::string& cityBlockId) const {
  if (map_.boxObjects) map_.boxObjects->Release(cityBlockId);
}

void CriterionBoxManager::RemoveUnloaded() {
  std::erase_if(boxes_, [this](const auto& entry) {
    const bool isGone = map_.city->GetBlock(entry.first) == nullptr;
    if (isGone) TakeAway(entry.first);
    return isGone;
  });
}

}  // namespace field
