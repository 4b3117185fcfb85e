#pragma once

#include <random>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/render/drawable.h"
#include "engine/render/ribbon.h"

namespace field {

struct Map;

// Draws the links between blocks that are far apart, such as ports. Once the root block of a link is painted,
// lights fly from it in high arcs to each linked block, again and again. Keeps the links of the loaded tiles.
class PortLinkLineManager : public engine::Drawable {
 public:
  explicit PortLinkLineManager(const Map& map) : map_(map) {}

  // Adds the links from a root block to other blocks. Only the first call for a root counts.
  void StoreLinkage(const std::string& idRoot, const engine::GeoPoint& locationRoot,
                    const std::vector<engine::GeoPoint>& linkedLocations);

  void OnStart() override;
  void OnUpdate() override;

 protected:
  void AddItems(const engine::Camera& camera, std::vector<engine::DrawItem>& items) override;

 private:
  struct Destination {
    engine::GeoPoint location;
    bool flies = false;
    float timer = 0;  // seconds until the next flight starts or the current one ends
  };
  struct Linkage {
    std::string idRoot;
    engine::GeoPoint locationRoot;
    std::vector<Destination> destinations;
    bool running = false;  // whether the root is painted
  };
  struct Shot {
    glm::vec3 from, to;
    float start, end;  // the part of the arc that the light covers, 0 to 1
  };
  float Random(float to) { return std::uniform_real_distribution(0.f, to)(random_); }

  const Map& map_;
  std::vector<Linkage> linkages_;  // oldest first
  std::vector<Shot> shots_;        // the lights in this frame
  std::vector<engine::RibbonPoint> points_;
  std::shared_ptr<engine::Mesh> mesh_ = std::make_shared<engine::Mesh>();
  std::minstd_rand random_;
};

}  // namespace field
