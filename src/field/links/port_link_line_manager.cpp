#include "field/links/port_link_line_manager.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/render/camera.h"
#include "field/blocks/city_block.h"
#include "field/camera/place_of_map.h"
#include "field/city/city_block_manager.h"
#include "field/effects/effect_look.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "tiles/convert.h"
#include "tiles/tile_data.h"

namespace field {

using glm::vec3;

namespace {

constexpr std::size_t kMostLinkages = 1024, kMostLines = 242;  // most roots, and most lines per root
constexpr int kNodes = 24;
constexpr float kHeight = .1f;  // height of an arc relative to its length
constexpr float kTappedInitialSecond = 1, kIntervalSecond = 6;
constexpr float kLengthRatio = .5f, kFlight = 2.4f;  // light's length relative to its arc; seconds of flight
constexpr float kWidth = 6, kHead = 16;
constexpr glm::vec4 kColour{1, .82f, .45f, .85f};
constexpr float kShortest = 24;  // length on the scaled map below which an arc would look like a dot

vec3 OnArc(const vec3& from, const vec3& to, float t) {
  const float middle = 2 * t - 1;
  return glm::mix(from, to, t) + vec3(0, (1 - middle * middle) * kHeight * glm::distance(from, to), 0);
}

}  // namespace

void PortLinkLineManager::OnStart() {
  map_.city->onTileApplied.Add(*this, [this](const tiles::TileData& tile, const auto&) {
    for (const tiles::TileBlock& block : tile.blocks) {
      if (block.links.empty()) continue;
      std::vector<engine::GeoPoint> to;
      for (const auto& link : block.links) to.push_back(link.representative_point);
      StoreLinkage(block.block_id, block.representative_point, to);
    }
  });
}

void PortLinkLineManager::StoreLinkage(const std::string& idRoot, const engine::GeoPoint& locationRoot,
                                       const std::vector<engine::GeoPoint>& linkedLocations) {
  if (std::ranges::find(linkages_, idRoot, &Linkage::idRoot) != linkages_.end()) return;
  if (linkages_.size() == kMostLinkages) linkages_.erase(linkages_.begin());
  Linkage& linkage = linkages_.emplace_back(Linkage{idRoot, locationRoot, {}, false});
  for (std::size_t i = 0; i < std::min(kMostLines, linkedLocations.size()); ++i)
    linkage.destinations.push_back({linkedLocations[i]});
}

void PortLinkLineManager::OnUpdate() {
  const CityBlockManager& city = *map_.city;
  const engine::GeoPoint& centre = map_.centre->centerLocation();
  const float delta = engine::Engine::Current().clock().delta;
  shots_.clear();
  std::erase_if(linkages_, [&](Linkage& linkage) {
    const CityBlock* root = city.GetBlock(linkage.idRoot);
    if (root == nullptr) return true;
    if (!std::exchange(linkage.running, root->painted()) && linkage.running) {
      // The lights start soon after a tap. Those of blocks that were painted earlier start at random times.
      const float longest = root->clickedPosition != vec3(0) ? kTappedInitialSecond : 2 * kIntervalSecond;
      for (Destination& to : linkage.destinations) to = {to.location, false, Random(longest)};
    }
    if (!linkage.running) return false;
    const vec3 from = tiles::Convert::CalculateWorldPosition(centre, linkage.locationRoot);
    for (Destination& to : linkage.destinations) {
      to.timer -= delta;
      if (to.timer < 0) {
        to.flies = !to.flies;
        to.timer = to.flies ? kFlight : .1f * kIntervalSecond + Random(kIntervalSecond);
      }
      if (!to.flies) continue;
      const float front = (kLengthRatio + 1) * (1 - to.timer / kFlight);
      shots_.push_back({from, tiles::Convert::CalculateWorldPosition(centre, to.location),
                        std::clamp(front - kLengthRatio, 0.f, 1.f), std::clamp(front, 0.f, 1.f)});
    }
    return false;
  });
}

void PortLinkLineManager::AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) {
  const glm::mat4 map = PlaceOfMap(map_);
  mesh_->Clear();
  for (const Shot& shot : shots_) {
    const vec3 from = map * glm::vec4(shot.from, 1), to = map * glm::vec4(shot.to, 1);
    if (glm::distance(from, to) < kShortest) continue;
    points_.clear();
    // The light grows from nothing at its tail to full width and brightness at its front.
    for (int node = 0; node < kNodes; ++node) {
      const float along = node / (kNodes - 1.f);
      points_.push_back({OnArc(from, to, glm::mix(shot.start, shot.end, along)), kWidth * along,
                         kColour * glm::vec4(1, 1, 1, along)});
    }
    AddFlyingLight(*mesh_, camera, points_, kHead, kColour);
  }
  if (mesh_->positions.empty()) return;
  mesh_->RecomputeBounds();
  items.push_back(Item(mesh_, EffectMaterial(true)));
}

}  // namespace field
