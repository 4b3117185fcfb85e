#include "field/entities/criterion_box_manager.h"

#include <functional>

#include "field/city/city_block_manager.h"
#include "field/effects/effect_manager.h"
#include "field/entities/things/treasure_box_object_manager.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "masterdata/store/database.h"
#include "tiles/convert.h"

namespace field {

namespace {

constexpr int kBoxModel = 600010001;
constexpr const char* EffectNameOfOpen = "500100704";
constexpr float kOpenTime = 4;  // seconds until an opened box has gone

void TakeAway(const std::string& cityBlockId) {
  if (auto* boxes = TreasureBoxObjectManager::instance()) boxes->Release(cityBlockId);
}

}  // namespace

void CriterionBoxManager::OnStart() {
  CityBlockManager::instance()->onTileDestroyed.Add(*this, [this](const glm::ivec3&) { RemoveUnloaded(); });
}

bool CriterionBoxManager::AddToCityBlock(const std::string& cityBlockId, const std::string& sectionBlockId,
                                         const engine::GeoPoint& location, int criterionBoxId) {
  const auto [box, isNew] = m_Boxes.try_emplace(cityBlockId, Box{sectionBlockId, location, criterionBoxId});
  if (!isNew) return false;
  if (!m_SectionBlockHashSet.contains(sectionBlockId)) return true;
  Put(cityBlockId, box->second);
  return false;
}

void CriterionBoxManager::AddSectionBlock(const std::string& sectionBlockId) {
  if (!m_SectionBlockHashSet.insert(sectionBlockId).second) return;
  for (const auto& [block, box] : m_Boxes) {
    if (box.section == sectionBlockId) Put(block, box);
  }
}

void CriterionBoxManager::Put(const std::string& cityBlockId, const Box& box) const {
  const auto* database = masterdata::Database::instance();
  auto* boxes = TreasureBoxObjectManager::instance();
  if (boxes == nullptr || database == nullptr || database->GetCriterionBox(box.id) == nullptr) return;
  const auto degrees = static_cast<float>(std::hash<std::string>()(cityBlockId) % 360);
  boxes->Activate(
      cityBlockId, kBoxModel,
      tiles::Convert::CalculateWorldPosition(MapLocationObserver::instance()->centerLocation(), box.location),
      degrees);
}

void CriterionBoxManager::RemoveFromCityBlock(const std::string& cityBlockId) {
  if (m_Boxes.erase(cityBlockId) == 0) return;
  EffectManager::Player light;
  auto* boxes = TreasureBoxObjectManager::instance();
  if (auto* box = boxes != nullptr ? boxes->Get(cityBlockId) : nullptr) {
    boxes->SetOpen(cityBlockId);
    if (boxes->displayMode() == DisplayMode::Display3D) {
      light = EffectManager::CreateEffect(EffectNameOfOpen, box->object());
    }
  }
  Run(framework::CallAfterSeconds(kOpenTime, [this, cityBlockId, light]() mutable {
    EffectManager::DestroyEffect(light, true);
    if (!m_Boxes.contains(cityBlockId)) TakeAway(cityBlockId);
  }));
}

void CriterionBoxManager::RemoveUnloaded() {
  std::erase_if(m_Boxes, [](const auto& entry) {
    const bool isGone = CityBlockManager::instance()->GetBlock(entry.first) == nullptr;
    if (isGone) TakeAway(entry.first);
    return isGone;
  });
}

}  // namespace field
