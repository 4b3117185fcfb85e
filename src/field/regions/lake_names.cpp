#include "field/regions/lake_names.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "field/labels/paint_percent_manager.h"
#include "field/loading/map_manager.h"
#include "field/world/map.h"
#include "save/account.h"

namespace field {

void LakeNames::OnStart() {
  MapManager& map = *map_.tiles;
  map.onBlockTile.Add(*this, [this](const tiles::TileData& tile, const glm::ivec3& coord) {
    std::vector<tiles::Place> lakes;
    std::ranges::copy_if(tile.places, std::back_inserter(lakes),
                         [](const tiles::Place& place) { return place.type_id == kLake; });
    if (!lakes.empty()) tiles_[coord] = std::move(lakes);
  });
  map.onBlockTileDestroyed.Add(*this, [this](const glm::ivec3& coord) { tiles_.erase(coord); });
}

// A name stays where it is while that is in the picture; then it goes to the place nearest to the middle.
void LakeNames::OnLateUpdate() {
  constexpr float kInside = .85f;
  constexpr float kLeastLevel = 6.3f;  // of the map; from farther away the lakes are dots
  auto* labels = map_.regionNames.get();
  const engine::Camera* camera = engine::Camera::Main();
  if (labels == nullptr || camera == nullptr) return;
  const auto level = map_.levels->visualLevel();
  const auto fromMiddle = [&](const engine::GeoPoint& place) {  // 1 at the edges of the picture
    const glm::vec3 at = camera->WorldToScreen(map_.tiles->PlaceOf(place));
    const glm::vec2 way = glm::abs(glm::vec2(at) / glm::vec2(engine::Screen::size()) * 2.f - 1.f);
    return at.z > 0 ? std::max(way.x, way.y) : 2;
  };

  std::map<std::string, const tiles::Place*> nearest;
  const bool areDots =
      level == ZoomLevelObserver::VisualLevel::Countries && map_.tiles->displayMapLevel() < kLeastLevel;
  if (!account_.playerId.empty() && !areDots) {
    for (const auto& [coord, lakes] : tiles_) {
      for (const tiles::Place& lake : lakes) {
        if (fromMiddle(lake.point) > kInside) continue;
        const tiles::Place*& best = nearest[lake.id];
        if (best == nullptr || fromMiddle(lake.point) < fromMiddle(best->point)) best = &lake;
      }
    }
  }
  std::erase_if(names_, [&](const auto& entry) {
    const bool isGone = !nearest.contains(entry.first) || entry.second.level != level;
    if (isGone) labels->Release(entry.first);
    return isGone;
  });
  for (const auto& [id, lake] : nearest) {
    const auto [name, isNew] = names_.try_emplace(id, Name{lake->point, level});
    if (isNew) {
      labels->Get(id, lake->name, lake->point, false, {}, level);
      labels->SetPercent(id, 0, false);
      labels->SetOnWater(id);
    }
    if (fromMiddle(name->second.place) <= kInside) continue;
    name->second.place = lake->point;
    labels->SetLocation(id, lake->point);
  }
}

}  // namespace field
