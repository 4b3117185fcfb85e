#include "field/entities/things/dynamic_spot_object_manager.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include "field/walk/speed_checker.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/players.h"
#include "network/records/spots.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace field {

void DynamicSpotObjectManager::OnStart() {
  ThingManager::OnStart();
  if (map_.speed) map_.speed->onDynamicSpots.Add(*this, [this](const auto& spots) { Sync(spots); });
}

void DynamicSpotObjectManager::Sync(const std::vector<DynamicSpot>& spots) {
  std::set<std::string> present;
  for (const DynamicSpot& spot : spots) {
    const auto* monster = spot.kind == network::records::Spots::DynamicSpotKind::Monster
                              ? tables_.monsterDataDictionary().Find(spot.fixtureId).get()
                              : nullptr;
    if (monster == nullptr || tables_.GetTextData(monster->nameTextId) == nullptr) {
      if (refused_.insert(spot.id).second)
        spdlog::warn("Nobody knows what {} is: kind {}, number {}", spot.id, static_cast<int>(spot.kind),
                     spot.fixtureId);
      continue;
    }
    const std::string uniqId = "k:Monster&id:" + spot.id;
    present.insert(uniqId);
    Show(uniqId, spot, *monster);
  }

  std::vector<std::string> gone;
  live().ForEach([&](const std::string& uniqId, ThingObjectController&) {
    if (!present.contains(uniqId)) gone.push_back(uniqId);
  });
  for (const std::string& uniqId : gone) Release(uniqId);
}

void DynamicSpotObjectManager::Show(const std::string& uniqId, const DynamicSpot& spot,
                                    const masterdata::MonsterData& monster) {
  const bool isNew = Get(uniqId) == nullptr;
  const auto* texts = ui::LocalizeManager::instance();
  const std::string name =
      texts != nullptr ? ui::TextTag::Replace(texts->GetServerText(monster.nameTextId)) : "";
  ThingObjectController& thing = CreateIfNotExist(uniqId).block;
  const int nameHeight = monster.nameHeight > 0 ? monster.nameHeight : monster.size * 15 + 10;
  thing.Initialize(uniqId,
                   {.modelId = monster.prefabId,
                    .scale = static_cast<float>(monster.size),
                    .name = name,
                    .nameHeight = static_cast<float>(nameHeight)},
                   PlaceOf(map_, {spot.latitude, spot.longitude}));
  thing.onPointerClick = [this](const std::string& id) {
    if (auto* tapped = Get(id)) tapped->view().Hop();
    OnPointerClick(id);
  };
  Join(thing);
  if (isNew) thing.view().Appear();
}

}  // namespace field
